/*
 * Plays a usage answer without data or texts, for which the widget has to fall back on its own
 * words.
 */
import type { AnswerFormRow } from './row';

export const dashboardRows: AnswerFormRow[] = [
  {
    form: 'there is neither data nor any text',
    user: 'ana@kelda.test',
    page: 'Consumos',
    answers: { '/balances/data?': { data: { noData: { value: 'empty' } } } },
    where: 'kelda-internet-usage',
    reads: 'Consumo de Internet Por ahora no hay información para mostrar.',
  },
];
