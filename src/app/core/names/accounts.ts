/** How the back ends address an account. */
export type AccountType = 'mobile' | 'home';

/** What kind of plan the selected account has. */
export type PlanKind = 'prepaid' | 'postpaid' | 'hybrid' | 'home';

export const OrganizationFlowType = {
  FLOW_TYPE_EMPTY: 'empty',
  FLOW_TYPE_NOT_VERIFIED: 'notVerified',
  FLOW_TYPE_EMPTY_ORG: 'noOrganization',
  FLOW_TYPE_WITH_ORG: 'yesOrganization',
} as const;
