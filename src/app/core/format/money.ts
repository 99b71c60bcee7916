import type { CountryCode } from '../names/countries';

export interface Money {
  sign: string;
  /** The other one of the two parts thousands. */
  decimalMark: '.' | ',';
  decimals: number;
}

const cents = { decimalMark: '.', decimals: 2 } as const;
const whole = { decimalMark: ',', decimals: 0 } as const;

/** As the back ends write it. Bolivia's has a point before the cents, too, though its banks put a comma there. */
export const moneyOf: Record<CountryCode, Money> = {
  BO: { sign: 'Bs.', ...cents },
  CO: { sign: '$', ...whole },
  CR: { sign: '₡', ...whole },
  GT: { sign: 'Q', ...cents },
  HN: { sign: 'L.', ...cents },
  NI: { sign: 'C$', ...cents },
  PA: { sign: 'B/.', ...cents },
  PY: { sign: 'Gs.', ...whole },
  SV: { sign: '$', ...cents },
};

/** "Bs. 1,025.50", "Gs. 85.000". Cents are told wherever there are some. */
export function moneyText(amount: number | string, { sign, decimalMark, decimals }: Money): string {
  const places = Number.isInteger(Number(amount)) ? decimals : 2;
  const text = Number(amount).toLocaleString('en-US', { minimumFractionDigits: places, maximumFractionDigits: places });
  const marked = decimalMark === '.' ? text : text.replace(/[.,]/g, (mark) => (mark === '.' ? ',' : '.'));
  return `${sign}\u00a0${marked}`;
}

/**
 * What stays in a field for money: digits and marks, as they were typed or pasted, without the currency. Marks are
 * kept, for whoever types on would else make 100000 of "1000,00".
 */
export function typedAmount(text: string, money: Money): string {
  const plain = text
    .normalize('NFKC')
    .replace(/\p{L}+\/?\.?/gu, '')
    .replace(/['’]/g, money.decimalMark === '.' ? ',' : '.')
    .replace(/(?!^-)[^\d.,]/g, '');
  const decimals = partsOf(plain, money)?.decimals ?? '';
  const surplus = decimals.length - Math.max(money.decimals, 2);
  return surplus > 0 ? plain.slice(0, -surplus) : plain;
}

/** The amount that was typed, as requests carry it: "1200.5". Nothing for what can't be read as one. */
export function readAmount(text: string, money: Money): string {
  const parts = partsOf(typedAmount(text, money), money);
  if (!parts) return '';
  const decimals = parts.decimals.slice(0, money.decimals);
  return (parts.whole.replace(/^0+(?=\d)/, '') || '0') + (decimals && `.${decimals}`);
}

const inThousands = /^[1-9]\d{0,2}([.,])\d{3}(\1\d{3})*$/;

function partsOf(text: string, { decimalMark, decimals }: Money): { whole: string; decimals: string } | undefined {
  const [, whole, mark, rest = ''] = /^(.*?)(?:([.,])(\d*))?$/.exec(text) ?? ['', ''];
  const digits = (part: string) => part.replace(/[.,]/g, '');
  // A single mark before three digits can be either: the country's money decides.
  const isDecimalMark = mark === decimalMark && decimals > 0 && /^\d*$/.test(whole);
  if (inThousands.test(text) && !isDecimalMark) return { whole: digits(text), decimals: '' };
  const isWhole = /^\d*$/.test(whole) || (inThousands.test(whole) && !whole.includes(mark));
  const canBeDecimals = mark === decimalMark || rest.length < 3;
  return /\d/.test(text) && isWhole && canBeDecimals ? { whole: digits(whole), decimals: rest } : undefined;
}
