/*
 * Holds the fixed list of packages on sale as plain data, the same for every country. Prices stay
 * in dollars, and terms are a number of days, so that neither a currency nor a date is settled
 * before a purchase. The contents have the shape of a `Package` without `left` and `until`, which
 * `addPackage` in lines.ts fills in when a line receives them.
 */
import type { Package } from './lines';

/** Package that can be bought. Its price is in dollars; `price` converts it to the country's currency. */
export interface Offer {
  id: string;
  name: string;
  description: string;
  section: 'internet' | 'minutes-sms' | 'roaming';
  category: string;
  dollars: number;
  /**
   * Term in days, counted from the moment of purchase: `addPackage` turns it into the expiry date
   * with `inDays`.
   */
  days: number;
  /**
   * One entry for each package that the line gets. An offer can mix units, as 2001 does with 100
   * minutes and 50 messages.
   */
  contents: Pick<Package, 'name' | 'unit' | 'total' | 'unlimited' | 'apps'>[];
  /** Whether the package can be bought with automatic renewal. */
  renews?: true;
  /** Whether the answer to a purchase from the balance says that it is still being processed. */
  slow?: true;
}

/**
 * Converts gigabytes to megabytes, the unit that "data" stands for: 0.5 becomes 512. Without
 * `apps`, the key is left out altogether instead of being set to undefined.
 */
const data = (name: string, gigabytes: number, apps?: string[]) => ({
  name,
  unit: 'data' as const,
  total: gigabytes * 1024,
  ...(apps && { apps }),
});

/**
 * The ids are referred to elsewhere as plain strings: the hybrid line in starting-lines.ts renews
 * 1004 and 1005, so these two must stay in the list and keep `renews`. The gift 1006 costs 0, an
 * amount that `spend` accepts but `lend` and `chargeToBill` refuse.
 */
export const offers: readonly Offer[] = [
  {
    id: '1001',
    name: 'Internet 1 GB',
    description: 'Navega todo el día',
    section: 'internet',
    category: 'Paquetes diarios',
    dollars: 1,
    days: 1,
    contents: [data('Internet 1 GB', 1)],
  },
  {
    id: '1002',
    name: 'Internet 2 GB nocturno',
    description: 'De 10 p. m. a 6 a. m.',
    section: 'internet',
    category: 'Paquetes diarios',
    dollars: 1.5,
    days: 1,
    contents: [data('Internet 2 GB nocturno', 2)],
    slow: true,
  },
  {
    id: '1003',
    name: 'Internet 5 GB + redes',
    description: 'Incluye redes sociales',
    section: 'internet',
    category: 'Paquetes semanales y mensuales',
    dollars: 4,
    days: 7,
    contents: [data('Internet 5 GB', 5), data('Redes sociales', 2, ['globe-active.png'])],
  },
  {
    id: '1004',
    name: 'Internet 12 GB',
    description: 'Se renueva solo, si quieres',
    section: 'internet',
    category: 'Paquetes semanales y mensuales',
    dollars: 9,
    days: 30,
    contents: [data('Internet 12 GB', 12)],
    renews: true,
  },
  {
    id: '1005',
    name: 'Internet 40 GB',
    description: 'Para toda la familia',
    section: 'internet',
    category: 'Paquetes semanales y mensuales',
    dollars: 25,
    days: 30,
    contents: [data('Internet 40 GB', 40)],
    renews: true,
  },
  {
    id: '1006',
    name: 'Regalo 500 MB',
    description: 'Para celebrar contigo',
    section: 'internet',
    category: 'Paquetes diarios',
    dollars: 0,
    days: 1,
    contents: [data('Regalo 500 MB', 0.5)],
  },
  {
    id: '2001',
    name: '100 minutos + 50 SMS',
    description: 'A todas las redes',
    section: 'minutes-sms',
    category: 'Minutos y mensajes',
    dollars: 2,
    days: 7,
    contents: [
      { name: '100 minutos', unit: 'minutes', total: 100 },
      { name: '50 SMS', unit: 'messages', total: 50 },
    ],
  },
  {
    id: '3001',
    name: 'Roaming 1 GB Centroamérica',
    description: 'Desde Guatemala hasta Panamá',
    section: 'roaming',
    category: 'Centroamérica',
    dollars: 5,
    days: 7,
    contents: [data('Roaming Centroamérica', 1)],
  },
  {
    id: '3002',
    name: 'Roaming 1 GB Europa',
    description: 'En 30 países',
    section: 'roaming',
    category: 'Europa',
    dollars: 11,
    days: 7,
    contents: [data('Roaming Europa', 1)],
  },
];
