/** Words that the back ends use for each kind of plan. They must match exactly, so every spelling is listed. */
export const PlanTypeWords = {
  prepaid: ['pre', 'prepago', 'prepaid', 'PRE', 'KIT', 'PREPAGO'],
  postpaid: [
    'pos',
    'Pos',
    'postpaid',
    'pospago',
    'POS',
    'CREDITO',
    'staff de delmarco',
    'STAFF DE DELMARCO',
    'POS-RTB',
  ],
  hybrid: ['HYB', 'hibrido', 'hib', 'HIB', 'ATP', 'hibrid', 'hybrid', 'FREE', 'FACTURA FIJA', 'plan_hibrido'],
  prepaid_home: ['DTH HOME PREPAGO', 'INTERNET HOME PREPAGO'],
} as const satisfies Record<string, readonly string[]>;

export type PlanWordList = keyof typeof PlanTypeWords;

export function isPlanWord(list: PlanWordList, word: string | null | undefined): boolean {
  return (PlanTypeWords[list] as readonly unknown[]).includes(word);
}
