/*
 * Composes the tabs that the app shows for an account, and the widgets in them. Most widgets and
 * tabs are constants that are built once and shared between plans and answers, so they must not be
 * changed in place. `templateOf` chooses a list of tabs by plan, country and switches, and copies
 * each tab with further widgets around its own. It finds the widgets to append by `pageType`, so a
 * tab whose `pageType` changes loses them without an error.
 */
import type { TabTemplate, TemplateItem, TemplateTab, UserAccount } from '@core/records/account';
import { listOf } from '../../src/app/core/format/values';
import { remoteItems } from '../content/remote-components';
import { planOf, type Plan } from '../world/lines';
import type { World } from '../world/world';

/**
 * Without a title, `data` has no `title` property at all, rather than an undefined one.
 */
const widget = (component: string, title?: string): TemplateItem => ({
  componentType: 'NativeComponent',
  data: { component, ...(title && { title }) },
  supportedVersions: { min: '', max: '' },
});

/**
 * Calls and messages share one component and differ only in the title.
 */
const calls = widget('CallsMessagesComponent', 'Llamadas');
const messages = widget('CallsMessagesComponent', 'Mensajes');
const internet = widget('InternetUsageComponent');
const packages = widget('PackageDetailsComponent');
const balance = widget('HybridBalanceComponent');
const bill = widget('BillingCardComponent');
const statement = widget('AccountStatementComponent');
const severalBills = widget('MultipleAccountPaymentComponent');
const offers = widget('RechargeTypeComponent');
const products = widget('MyPlanHomeComponent');
const networkQuality = widget('NetworkQualityComponent');
const loans = widget('BalanceCardComponent');
const plan = widget('MyPlanComponent');
const wifi = widget('WifiThreesixtyComponent');
const premium = widget('PremiumServiceComponent');
const premiumLink = widget('PremiumLinkComponent');
const survey = widget('MedalliaLinkComponent');
const cards = widget('ManageCardComponent');
const subscriptions = widget('ManagePaymentSubscriptionComponent');
const shop = widget('PrepaidLaunchComponent');

/**
 * `pageType` is more than a name: it is also the key by which `templateOf` adds widgets. The label
 * serves as `title` too.
 */
const tab = (pageType: string, displayLabel: string, icon: string, ...items: TemplateItem[]): TemplateTab => ({
  pageType,
  title: displayLabel,
  displayLabel,
  class: icon,
  items,
});

const automaticPayment = widget('AutoPaymentComponent');
const billing = tab('facturacion', 'Facturación', 'billing', bill, automaticPayment, statement, subscriptions);
const purchases = tab('compras', 'Compras', 'purchases', offers);
/**
 * Has the same `pageType` as `lineServices` below, so `templateOf` has to look at the plan to tell
 * the two apart.
 */
const homeServices = tab('servicios', 'Servicios', 'services', products, wifi);
const renewals = widget('AutopacksComponent');
const activeSubscriptions = widget('ActiveSubscriptionComponent');
const favorites = widget('FavoriteNumberComponent');
const lineServices = tab('servicios', 'Servicios', 'services', plan, renewals, activeSubscriptions, favorites, premium);
const more = tab('mas', 'Más', 'more', survey, cards);
const moreWithPremium = tab('mas', 'Más', 'more', survey, premiumLink, cards);
/** Sixth tab of a template. The app shows only five, so this one opens only by its address. */
const hidden = tab('ofertas', 'Ofertas', 'rewards', packages);

/**
 * The type demands an entry for each plan, so a new plan doesn't compile until it has tabs.
 */
const tabsOf: Record<Plan, TemplateTab[]> = {
  prepaid: [
    tab('consumos', 'Consumos', 'consumption', balance, internet, packages, calls, messages, loans),
    purchases,
    more,
  ],
  postpaid: [
    billing,
    tab('consumos', 'Consumos', 'consumption', internet, packages, calls, messages),
    lineServices,
    purchases,
    moreWithPremium,
    hidden,
  ],
  hybrid: [
    billing,
    tab('consumos', 'Consumos', 'consumption', balance, internet, packages, calls, messages, loans),
    lineServices,
    purchases,
    moreWithPremium,
    hidden,
  ],
  home: [billing, homeServices, more],
  temp: [billing, more],
};

/** Tabs of a prepaid line in Bolivia and Paraguay, where the balance comes first. */
const balanceFirst: TemplateTab[] = [
  tab('saldos', 'Saldos', 'balance', balance, packages, loans),
  purchases,
  tab('consumos', 'Consumos', 'consumption', internet, calls, messages),
  more,
];

/**
 * The tabs above don't contain these two, because `templateOf` appends them: the first to each
 * `consumos` tab, the second to `servicios` of mobile lines in some countries.
 */
const forAnother = widget('ThirdPartyPackageComponent');
const additional = widget('InternetPackagesComponent');

/**
 * A function rather than a constant, because both addresses depend on the origin of the request.
 */
const link = (origin: string): TemplateItem => ({
  componentType: 'WebviewsComponent',
  data: {
    title: 'Tiendas y horarios',
    url: `${origin}/backend/pages/tiendas`,
    redirect: 'tiendas',
    icon: `${origin}/assets/imgs/timer.png`,
  },
  supportedVersions: { min: '', max: '' },
});

/** Widgets that the app must ignore: an unknown one, and one for a later version of the app. */
const ignoredWidgets: TemplateItem[] = [
  widget('HologramComponent'),
  { ...widget('InternetUsageComponent'), supportedVersions: { min: '99.0.0', max: '' } },
];

/**
 * Tabs of a prepaid line while the switch `prepaidInShop` is on, which simulates that the app doesn't serve prepaid
 * lines.
 */
const shopOnlyTabs: TemplateTab[] = [tab('consumos', 'Consumos', 'consumption', shop), more];

/**
 * Naming just the two switches that are read lets a caller pass the whole world. They are read at
 * each call, so a switch takes effect with the next template.
 */
type Switches = Pick<World, 'strangeWidgets' | 'prepaidInShop'>;

export function templateOf(account: UserAccount, switches: Switches, origin: string): TabTemplate {
  const { strangeWidgets, prepaidInShop } = switches;
  const plan = planOf(account);
  // An account without a country matches neither code and gets the usual tabs.
  const prepaid = ['BO', 'PY'].includes(account.country ?? '') ? balanceFirst : tabsOf.prepaid;
  // The switch `prepaidInShop` takes precedence over the country, and leaves other plans as they
  // are.
  const tabs = plan === 'prepaid' ? (prepaidInShop ? shopOnlyTabs : prepaid) : tabsOf[plan];
  const { tips, shaky, foreign } = remoteItems(origin);
  const isColombia = account.country === 'CO';
  // Widgets to append, by `pageType`. Tabs without an entry here, such as `compras` and `saldos`,
  // get none.
  const added: Record<string, TemplateItem[]> = {
    facturacion: isColombia ? [severalBills] : [],
    consumos: [forAnother, tips, ...(isColombia ? [networkQuality] : [])],
    servicios: plan !== 'home' && ['CO', 'GT', 'NI'].includes(account.country ?? '') ? [additional, tips] : [tips],
    mas: [tips, link(origin), ...(strangeWidgets ? [shaky, foreign] : [])],
  };
  // These come first on every tab. With `strangeWidgets` on, `foreign` therefore appears twice on
  // the tab `mas`: here and among the appended widgets.
  const others = strangeWidgets ? [...ignoredWidgets, foreign] : [];
  // Copies each tab, so the shared constants stay unchanged. Example: `consumos` of a postpaid
  // line in Colombia has 4 widgets of its own and gets 3 appended, which makes 7; `strangeWidgets`
  // puts 3 more in front, which makes 10.
  return {
    data: tabs.map((page) => ({
      ...page,
      items: [...others, ...listOf(page.items), ...(added[page.pageType ?? ''] ?? [])],
    })),
  };
}
