/*
 * Picks a tab's icon by its icon class and by whether the tab is open. The table pairs an outlined
 * icon with a filled one for the open tab, except for `purchases-yellow`, which has the filled
 * cart in both states.
 */
import {
  apps,
  appsOutline,
  barChart,
  barChartOutline,
  cart,
  cartOutline,
  documentText,
  documentTextOutline,
  ellipsisHorizontalCircle,
  ellipsisHorizontalCircleOutline,
  gift,
  giftOutline,
  headset,
  headsetOutline,
  receipt,
  receiptOutline,
  shieldCheckmark,
  shieldCheckmarkOutline,
  star,
  starOutline,
  wallet,
  walletOutline,
} from 'ionicons/icons';

/**
 * Both fields hold the drawing itself as a string, not an icon's name, so nothing has to be
 * registered with `addIcons`.
 */
interface TabIcon {
  normal: string;
  selected: string;
}

/** Icons of the tabs, by the icon class in the account's template. */
const icons: Readonly<Record<string, TabIcon | undefined>> = {
  billing: { normal: receiptOutline, selected: receipt },
  consumption: { normal: barChartOutline, selected: barChart },
  services: { normal: appsOutline, selected: apps },
  purchases: { normal: cartOutline, selected: cart },
  more: { normal: ellipsisHorizontalCircleOutline, selected: ellipsisHorizontalCircle },
  balance: { normal: walletOutline, selected: wallet },
  support: { normal: headsetOutline, selected: headset },
  premium: { normal: starOutline, selected: star },
  rewards: { normal: giftOutline, selected: gift },
  csp: { normal: shieldCheckmarkOutline, selected: shieldCheckmark },
  'purchases-yellow': { normal: cart, selected: cart },
  summary: { normal: documentTextOutline, selected: documentText },
};

/**
 * A class that is null, undefined or not in the table gets the icons of `services`: `tabIcon(null,
 * true)` returns `apps`, while `tabIcon('billing', false)` returns `receiptOutline`.
 */
export function tabIcon(iconClass: string | null | undefined, isSelected: boolean): string {
  const icon = icons[iconClass ?? ''] ?? { normal: appsOutline, selected: apps };
  return icon[isSelected ? 'selected' : 'normal'];
}
