/*
 * Converts amounts by way of whole units: the input is read in its base, scaled down from its
 * denomination, multiplied or divided by a rate if the currency changes, scaled up to the target
 * denomination, then rounded and written. For example, hex "0x3b9aca00" from WEI to GWEI becomes
 * 1000000000, then 0.000000001, then "1".
 */
import { BigNumber } from 'bignumber.js';

type NumericBase = 'hex' | 'dec' | 'BN';
type EtherDenomination = 'ETH' | 'GWEI' | 'WEI';

type ConversionOptions = {
  fromNumericBase?: NumericBase;
  toNumericBase?: NumericBase;
  fromDenomination?: EtherDenomination;
  toDenomination?: EtherDenomination;
  fromCurrency?: string;
  toCurrency?: string;
  numberOfDecimals?: number;
  conversionRate?: number | string;
  invertConversionRate?: boolean;
};

const DECIMALS: Record<EtherDenomination, number> = { ETH: 0, GWEI: 9, WEI: 18 };

/**
 * Converts an amount between numeric bases, denominations and currencies. Returns a string, or a BigNumber for "BN".
 */
export function conversionUtil(
  value: string | number | bigint | BigNumber | undefined,
  options: ConversionOptions & { toNumericBase: 'BN' },
): BigNumber;
export function conversionUtil(
  value: string | number | bigint | BigNumber | undefined,
  options: ConversionOptions & { toNumericBase?: 'hex' | 'dec' },
): string;
export function conversionUtil(
  value: string | number | bigint | BigNumber | undefined,
  {
    fromNumericBase,
    toNumericBase = 'dec',
    fromDenomination = 'ETH',
    toDenomination = 'ETH',
    fromCurrency,
    toCurrency = fromCurrency,
    numberOfDecimals,
    conversionRate,
    invertConversionRate = false,
  }: ConversionOptions,
): BigNumber | string {
  // Undefined, zero and an empty string all count as zero.
  let amount = read(value || '0', fromNumericBase).shiftedBy(-DECIMALS[fromDenomination]);
  if (fromCurrency !== toCurrency) {
    // A rate of 0 counts as missing and throws too.
    if (!conversionRate) {
      throw new Error(
        `Converting from ${fromCurrency ?? null} to ${toCurrency} requires a conversionRate, but one was not provided`,
      );
    }
    // With a rate of 2000, 0.05 becomes 100; inverted, 100 becomes 0.05 again.
    amount = invertConversionRate ? amount.div(conversionRate) : amount.times(conversionRate);
  }
  amount = amount.shiftedBy(DECIMALS[toDenomination]);
  // Ties round towards zero: 1.25 with one decimal gives 1.2.
  if (numberOfDecimals !== undefined) amount = amount.decimalPlaces(numberOfDecimals, BigNumber.ROUND_HALF_DOWN);
  if (toNumericBase === 'BN') return amount;
  // Hex holds integers only, so 2.5 becomes "0x2"; toFixed keeps tiny decimals free of an
  // exponent.
  return toNumericBase === 'hex'
    ? `0x${amount.integerValue(BigNumber.ROUND_HALF_DOWN).toString(16)}`
    : amount.toFixed();
}

function read(value: string | number | bigint | BigNumber, base: NumericBase | undefined): BigNumber {
  // A BigNumber already has its value, so the base is ignored.
  if (BigNumber.isBigNumber(value)) return value;
  const text = String(value);
  return base === 'hex' ? new BigNumber(text.replace(/^0x/i, ''), 16) : new BigNumber(text);
}
