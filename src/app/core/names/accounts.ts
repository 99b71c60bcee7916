/** Type of an account, as the addresses of requests to the back ends name it. */
export type AccountType = 'mobile' | 'home';

/** Kind of plan of an account. */
export type PlanKind = 'prepaid' | 'postpaid' | 'hybrid' | 'home';
