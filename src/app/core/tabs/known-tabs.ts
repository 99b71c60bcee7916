import type { PlanKind } from '../names/accounts';
import { type KnownTab, knownTabs } from '../storage/stored-keys';
import type { AccountTab } from './template-tabs';

/**
 * Returns the tabs that an account of this kind had at the last visit. They are shown as placeholders until the
 * template has loaded.
 */
export function knownTabsOf(kind: PlanKind | ''): readonly KnownTab[] {
  return (kind && knownTabs.get()?.[kind]) || [];
}

export function storeTabs(kind: PlanKind, tabs: readonly AccountTab[]): void {
  const former = knownTabsOf(kind);
  const kept = tabs.map(({ pageType, displayLabel, class: icon }) => ({
    pageType,
    displayLabel,
    class: icon,
    cards: former.find((tab) => tab.pageType === pageType)?.cards,
  }));
  storeTabsOf(kind, kept);
}

/** Stores the heights of the widgets on a tab, in pixels. */
export function storeCardHeights(kind: PlanKind, pageType: string, cards: readonly number[]): void {
  const tabs = knownTabsOf(kind);
  storeTabsOf(
    kind,
    tabs.map((tab) => (tab.pageType === pageType ? { ...tab, cards } : tab)),
  );
}

function storeTabsOf(kind: PlanKind, tabs: readonly KnownTab[]): void {
  knownTabs.set({ ...knownTabs.get(), [kind]: tabs });
}
