import type { SpeedTestResult } from '@platform/network-tests';
import type { SpeedTestField } from '@core/records/network';

const MISSING = '---';

const decimals = (unit: string) => (value: number) => value.toFixed(2) + unit;

/**
 * Returns the lines of the speed test's report in the order in which they are shown. Each has the name of a field, and
 * the measured value as text.
 */
export function speedReport(result: SpeedTestResult): [SpeedTestField, string][] {
  return [
    ['serverTitle', result.server || MISSING],
    ['uploadTitle', written(result.uploadSpeed, decimals(' Mbps'))],
    ['downloadTitle', written(result.downloadSpeed, decimals(' Mbps'))],
    ['connectionTypeTitle', result.connectionType || MISSING],
    ['packageLostTitle', written(result.packetLoss, decimals('%'))],
    ['latencyTitle', written(result.ping, (value) => `${value} ms`)],
    ['fluctiationTitle', written(result.jitter, (value) => `${Math.trunc(value)} ms`)],
  ];
}

/** Writes a measured value as text. Zero is a valid value, not a missing one. */
function written(value: number | null | undefined, text: (value: number) => string): string {
  return value === undefined || value === null ? MISSING : text(value);
}

/** Error numbers by text, because the speed-test plugin reports some failures as a text. */
const failures = new Map([
  ['ok', '0'],
  ['invalid Settings', '1'],
  ['invalid Servers', '2'],
  ['in progress', '3'],
  ['failed', '4'],
  ['not saved', '5'],
  ['cancelled', '6'],
  ['location undefined', '7'],
  ['app ISP mismatch', '8'],
  ['Fetching Server Failed', '12'],
  ['ISP mismatch', '16'],
]);
const known = new Set(failures.values());

/** Returns the translation key of the message about a failed speed test. */
export function speedTestFailure(code: number | string): string {
  const number = failures.get(String(code)) ?? String(code);
  return `NETWORK_POPUP.ERROR_${known.has(number) ? number : 'BODY'}`;
}

export function writtenTime(time: Date): string {
  const two = (value: number) => String(value).padStart(2, '0');
  const date = [two(time.getDate()), two(time.getMonth() + 1), time.getFullYear()].join('-');
  return `${date} / ${two(time.getHours())}:${two(time.getMinutes())} hrs.`;
}
