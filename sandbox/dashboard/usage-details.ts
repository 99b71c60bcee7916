/*
 * Builds the history of calls and messages and the data used by each app. The histories are
 * invented on each request: `usageRecord` derives an entry from its place in the list and the
 * current date, so they stay recent without stored records. The split by app applies the fixed
 * shares in `apps` to what was used of each data package.
 */
import type { DataTransparency, DateFilter, UsageDetails, UsageRecord } from '@core/records/consumption';
import type { BackEnds } from '../back-ends/back-ends';
import { dateText, isoDay, shown } from '../back-ends/values';
import { mobileNumber } from '../countries';
import { inDays, type Line } from '../world/lines';

const subscriber = '/api/v2.0/mobile/billing/subscribers/:number';

/** Declares the endpoints for the detail pages of a line: its calls, its messages, and the apps that used its data. */
export function usageDetailsRoutes({ app, world }: BackEnds): void {
  app.get(`${subscriber}/calldetails?_format=json`, (call) => usageDetails(call.ownMobileLine(), 'calls'));
  app.get(`${subscriber}/smsdetails?_format=json`, (call) => usageDetails(call.ownMobileLine(), 'messages'));
  // Decided once, when the endpoints are declared. In other countries the address isn't declared
  // here at all.
  if (world.country === 'GT') {
    app.get(`${subscriber}/balances/datatransparency?_format=json`, (call) => dataTransparency(call.ownMobileLine()));
  }
}

/**
 * Returns a line's calls or messages. Lines with a bill have no messages, so that the app's text for an empty list can
 * be seen.
 */
function usageDetails(line: Line, what: 'calls' | 'messages'): UsageDetails {
  const isCalls = what === 'calls';
  const title = shown(isCalls ? 'Detalle de Llamadas' : 'Detalle de Mensajes');
  if (!isCalls && line.bill) return { data: { noData: { value: 'empty' } }, config: { title } };
  // Place 0 is the latest entry. With two days between entries, the twelfth is 23 days old, so the
  // whole list lies within the 30 days that the filter starts with. The option values `S` and `E`
  // must match the `eventType` that `usageRecord` sets.
  const list = Array.from({ length: 12 }, (_, place) => usageRecord(line, place, isCalls));
  return {
    data: isCalls ? { callsList: list } : { smsList: list },
    config: {
      title,
      description: 'El historial se actualiza cada 24 horas.',
      form: {
        filters: {
          evenType: {
            show: true,
            options: [
              { value: '', formattedValue: 'Todos', show: true },
              { value: 'S', formattedValue: isCalls ? 'Salientes' : 'Enviados', show: true },
              { value: 'E', formattedValue: isCalls ? 'Entrantes' : 'Recibidos', show: true },
            ],
          },
          startDate: dateFilter('Desde', -30),
          endDate: dateFilter('Hasta', 0),
        },
      },
    },
  };
}

function usageRecord({ country }: Line, place: number, isCall: boolean): UsageRecord {
  // The latest entry is from yesterday, because real back ends update the list once a day.
  const date = inDays(-1 - 2 * place);
  // The hour falls from 21 at place 0 to 10 at place 11. A list of more than 22 entries would give
  // negative hours.
  const time = `${String(21 - place).padStart(2, '0')}:15`;
  return {
    eventType: place % 3 === 1 ? 'E' : 'S',
    destination: shown(mobileNumber(country, String(310 + place))),
    ...(isCall && { duration: shown(`${1 + ((place * 7) % 11)} min`) }),
    dateTimeStart: { value: `${isoDay(date)}T${time}:00`, formattedValue: `${dateText(date)} ${time}`, show: true },
  };
}

/**
 * `days` counts from today, with negative numbers for the past. It should stay between -90 and 0,
 * the limits that the filter itself declares.
 */
const dateFilter = (label: string, days: number): DateFilter => ({
  label,
  value: isoDay(inDays(days)),
  show: true,
  validations: { minDate: isoDay(inDays(-90)), maxDate: isoDay(inDays(0)) },
});

/**
 * The last number is the share in percent. The shares add up to 100, so together the apps account
 * for the used amount, apart from rounding.
 */
const apps = [
  ['Videos', 'globe-active.png', 46],
  ['Redes sociales', 'phone-active.png', 31],
  ['Música', 'internet-active.png', 15],
  ['Otras aplicaciones', 'megapacks-active.png', 8],
] as const;

function dataTransparency({ packages }: Line): DataTransparency {
  const title = shown('Detalle de consumo');
  // Expired packages stay in, because this page is a history. A line that never had a data package
  // gets the text for an empty page.
  const bought = packages.filter(({ unit }) => unit === 'data');
  if (!bought.length) {
    const message = 'Aún no has consumido datos con esta línea';
    return { data: { noData: { value: 'empty' } }, config: { title, message } };
  }
  const megabytes = (amount: number) => `${Math.round(amount)} MB`;
  // With 10240 MB in total and 9240 left, 1000 MB are used, and the first app gets 46 % of them,
  // 460 MB. The filter's options use the place in `bought` as their value, so they must keep the
  // same order as `packageHistory`.
  return {
    data: {
      packageHistory: bought.map(({ total, left, until }) => ({
        summaryConsumption: {
          usedData: { label: 'consumidos', formattedValue: megabytes(total - left), show: true },
          quota: { label: 'de', formattedValue: megabytes(total), show: true },
          endDate: { label: 'Vence el', ...shown(dateText(until)) },
        },
        appConsumption: apps.map(([name, imageName, share]) => ({
          appIcon: { show: true, imageName },
          appName: shown(name),
          usedDataPercentage: { value: share, formattedValue: `${share} %`, show: true },
          usedData: shown(megabytes(((total - left) * share) / 100)),
        })),
        message: 'INTERNET_DETAIL.DETAIL_TEXT',
      })),
    },
    config: {
      title,
      imagePath: '/assets/tab-view/',
      form: {
        filters: {
          show: true,
          label: 'Paquete',
          options: bought.map(({ name }, place) => ({ value: place, formattedValue: name, show: true })),
        },
      },
    },
  };
}
