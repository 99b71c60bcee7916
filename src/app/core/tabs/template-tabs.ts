import { listOf } from '../format/values';
import type { TabTemplate, TemplateItem, TemplateTab } from '../records/account';

/** A tab that can be shown. */
export interface AccountTab extends TemplateTab {
  /** In lower case. */
  pageType: string;
  items: TemplateItem[];
}

/** The tabs of a template. One without a route word has no address. */
export function tabsOf(template: TabTemplate | undefined): AccountTab[] {
  return listOf(template?.data).flatMap(({ pageType, ...tab }) => {
    if (!pageType) return [];
    const displayLabel = tab.displayLabel || tab.title || pageType;
    return { ...tab, displayLabel, pageType: pageType.toLowerCase(), items: listOf(tab.items) };
  });
}

/** The names of the widgets, or of those of one type, that a tab holds. */
export function componentsOf(tab: AccountTab, type?: string): string[] {
  return tab.items.filter((item) => !type || item.componentType === type).flatMap((item) => item.data?.component ?? []);
}
