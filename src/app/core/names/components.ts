/** Names of widgets in account templates. They are also the widgets' class names. */
export const ComponentName = {
  ActiveSubscriptionComp: 'ActiveSubscriptionComponent',
  CallMsgComp: 'CallsMessagesComponent',
  BalanceComp: 'HybridBalanceComponent',
  DebtBalanceComp: 'BalanceCardComponent',
  InternetUsageComp: 'InternetUsageComponent',
  PackageDetailComp: 'PackageDetailsComponent',
  FavNumberComp: 'FavoriteNumberComponent',
  BillingCardComp: 'BillingCardComponent',
  AccountSatementComp: 'AccountStatementComponent',
  AutopacksComp: 'AutopacksComponent',
  ManageSubscriptionComp: 'ManagePaymentSubscriptionComponent',
  BillPayComponent: 'BillPayComponent',
  AddTokenizeBodyComp: 'AddTokenizeBodyComponent',
} as const;
/**
 * Union of the object's values, not its keys: 'BalanceCardComponent' belongs to it,
 * 'DebtBalanceComp' doesn't. It follows the object when entries change, but only while `as const`
 * stays there; without that, the type would widen to plain `string`.
 */
export type ComponentName = (typeof ComponentName)[keyof typeof ComponentName];
