import { DESKTOP_WIDTH } from '@core/names/limits';
import type { TabTemplate, TemplateItem } from '@core/records/account';
import { tabsOf } from '@core/tabs/template-tabs';
import { checkSupportedVersions } from '@core/tabs/versions';

interface NamedItem {
  name: string;
  item: TemplateItem;
}

/**
 * Returns the widgets that an account's template lists for a page, each with its name and its entry in the template.
 * Widgets for other versions of the app are left out.
 */
export function itemsOfPage(template: TabTemplate, pageName: string, appVersion: string): NamedItem[] {
  const word = pageName.toLowerCase();
  const page = tabsOf(template).find(({ pageType }) => pageType === word);
  return (page?.items ?? [])
    .filter((item) => checkSupportedVersions(item.supportedVersions, appVersion))
    .flatMap((item) => {
      const name = item.componentType === 'NativeComponent' ? item.data?.component : item.componentType;
      return name ? { name, item } : [];
    });
}

const oneColumnPages = ['mas', 'compras'];

/** Tells whether the page's widgets alternate between two columns, as on most pages in a wide window. */
export const hasTwoColumns = (pageName: string): boolean =>
  window.innerWidth >= DESKTOP_WIDTH && !oneColumnPages.includes(pageName);

export function splitIntoColumns<T>(cards: readonly T[], pageName: string): T[][] {
  if (!hasTwoColumns(pageName)) return [[...cards]];
  return [0, 1].map((column) => cards.filter((_, index) => index % 2 === column));
}
