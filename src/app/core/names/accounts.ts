/** Account types in the addresses of the back ends. */
export type AccountType = 'mobile' | 'home';

/** Kind of plan of an account. */
export type PlanKind = 'prepaid' | 'postpaid' | 'hybrid' | 'home';
