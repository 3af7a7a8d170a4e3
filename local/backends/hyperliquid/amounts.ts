/** Dollars are counted in millionths. A price times a size is too: their decimals always add up to six. */
export const USD_DECIMALS = 6;

/** Converts a decimal text into whole units; undefined for invalid texts and for too many decimals. */
export function readUnits(text: string, decimals: number): bigint | undefined {
  const [, sign = '', whole = '', fraction = ''] = /^(-?)(\d{1,30})(?:\.(\d{1,30}))?$/.exec(text) ?? [];
  const digits = fraction.replace(/0+$/, '');
  if (!whole || digits.length > decimals) return undefined;
  return BigInt(sign + whole + digits.padEnd(decimals, '0'));
}

/** Writes a number in the exchange's form: "100.0", "0.015". */
export function writeUnits(units: bigint, decimals: number): string {
  const digits = String(abs(units)).padStart(decimals + 1, '0');
  const whole = digits.slice(0, digits.length - decimals);
  const fraction = digits.slice(digits.length - decimals).replace(/0+$/, '');
  return `${units < 0n ? '-' : ''}${whole}.${fraction || '0'}`;
}

export const writeUsd = (units: bigint): string => writeUnits(units, USD_DECIMALS);

export const abs = (value: bigint): bigint => (value < 0n ? -value : value);
export const least = (one: bigint, other: bigint): bigint => (one < other ? one : other);
export const most = (one: bigint, other: bigint): bigint => (one > other ? one : other);
export const sum = <Item>(items: Iterable<Item>, amountOf: (item: Item) => bigint): bigint => {
  let total = 0n;
  for (const item of items) total += amountOf(item);
  return total;
};

/** Divides and rounds away from zero, so that margins and fees are never too small. */
export function divideUp(value: bigint, divisor: bigint): bigint {
  const rest = value % divisor;
  return value / divisor + (rest === 0n ? 0n : value < 0n ? -1n : 1n);
}

/** A fraction of two amounts, for people to read. */
export const ratio = (part: bigint, whole: bigint): string =>
  whole === 0n ? '0.0' : writeUnits((part * 10n ** 10n) / whole, 10);
