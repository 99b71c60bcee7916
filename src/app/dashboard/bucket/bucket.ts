import { listOf } from '@core/format/values';
import type { CountryCode } from '@core/names/countries';
import type { DataBucket, UsageBalance } from '@core/records/consumption';
import { joinTexts, screenText, shareLeft } from '../field-texts';

/** Texts and bar of one balance of data, minutes or messages, as a widget shows them. */
export interface Bucket {
  icons?: string[];
  name: string;
  /** Data, minutes or messages that are left, with their unit. Shown in bold. */
  remaining: string;
  hasInfinitySign: boolean;
  /** Text after `remaining`, such as "disponibles de 300 minutos". */
  total: string;
  /** Part of the data, minutes or messages that is left, in percent. A bar shows it. If undefined, there is no bar. */
  share?: number;
  isWaiting?: boolean;
  end: string;
}

const UNLIMITED = 'Ilimitado';

export function usageBucket(balance: UsageBalance, country: CountryCode): Bucket {
  const { remainingValue, reservedAmount } = balance;
  const isUnlimited = balance.unlimited?.value === true;
  // For an unlimited balance, Guatemala's back end sends texts to show. In other countries, the infinity sign is shown.
  const hasLine = !isUnlimited || country === 'GT';
  return {
    name: screenText(balance.friendlyName, 'formattedValue'),
    remaining: screenText(remainingValue, 'formattedValue'),
    hasInfinitySign: !hasLine && remainingValue?.show === true,
    total: hasLine
      ? joinTexts(screenText(remainingValue, 'label'), screenText(reservedAmount, 'label', 'formattedValue'))
      : '',
    share: balance.showBar?.value ? (isUnlimited ? 100 : shareLeft(remainingValue, reservedAmount)) : undefined,
    end: screenText(balance.endDateTime, 'formattedValue'),
  };
}

export function dataBucket(bucket: DataBucket, imagePath?: string | null): Bucket {
  const { remainingValue, reservedAmount, tags } = bucket;
  const isUnlimited = reservedAmount?.formattedValue === UNLIMITED;
  return {
    icons: imagePath ? listOf(tags?.imageName).map((file) => `${imagePath.replace(/\/$/, '')}/${file}`) : [],
    name: screenText(bucket.name, 'formattedValue'),
    remaining: isUnlimited ? UNLIMITED : screenText(remainingValue, 'formattedValue'),
    hasInfinitySign: !isUnlimited && bucket.unlimited?.value === true && remainingValue?.show === true,
    total: isUnlimited
      ? ''
      : joinTexts(screenText(remainingValue, 'label'), screenText(reservedAmount, 'label', 'formattedValue')),
    share: bucket.showBar?.value ? (isUnlimited ? 100 : shareLeft(remainingValue, reservedAmount)) : undefined,
    isWaiting: bucket.isActive?.value !== true,
    end: screenText(bucket.validFor, 'label', 'formattedValue'),
  };
}
