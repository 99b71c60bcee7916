import { listOf } from '../format/values';
import type { TabTemplate, TemplateItem, TemplateTab } from '../records/account';

/** Tab that can be shown, because it has a route. */
export interface AccountTab extends TemplateTab {
  /** Last segment of the tab's route in lower case, such as "mas" in /residencial/mas. */
  pageType: string;
  items: TemplateItem[];
}

/** Returns the tabs of a template, except those that have no route. */
export function tabsOf(template: TabTemplate | undefined): AccountTab[] {
  return listOf(template?.data).flatMap(({ pageType, ...tab }) => {
    if (!pageType) return [];
    const displayLabel = tab.displayLabel || tab.title || pageType;
    return { ...tab, displayLabel, pageType: pageType.toLowerCase(), items: listOf(tab.items) };
  });
}

/** Returns the names of all widgets on a tab or, if `type` is given, of the widgets of that type. */
export function componentsOf(tab: AccountTab, type?: string): string[] {
  return tab.items.filter((item) => !type || item.componentType === type).flatMap((item) => item.data?.component ?? []);
}
