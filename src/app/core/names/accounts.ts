/** How the back ends address an account. */
export type AccountType = 'mobile' | 'home';

/** What kind of plan the selected account has. */
export type PlanKind = 'prepaid' | 'postpaid' | 'hybrid' | 'home';
