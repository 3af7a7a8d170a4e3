/*
 * Computes what a transaction costs and turns the result into text. Amounts in wei stay BigInt,
 * and a rate such as 1.1 becomes whole tenths, so large fees lose no digits to floating point. For
 * an EIP-1559 transaction the data passes through three steps: the gas values become hex fees, fee
 * and value are added up to totals, and the totals become four texts. The caller converts the hex
 * fees to native and fiat amounts between the first two steps. Nothing is kept between calls.
 */
import { conversionUtil, type Hex, toChecksumAddress, toHex } from '@nembra/primitives';
import { isEIP1559Transaction, type TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { locale } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { getFormatters } from '~/util/intl';
import { readHex } from './readHex';

/** True if the sender cannot afford the transaction with its fee multiplied by `rate`. */
export function validateTransactionActionBalance(
  { layer1GasFee, txParams }: Pick<TransactionMeta, 'layer1GasFee' | 'txParams'>,
  rate: string,
  accounts: Record<string, { balance: string }>,
): boolean {
  // The try covers missing data as well: an unknown sender, an absent gas field or a malformed
  // number throws here and is reported as "can afford".
  try {
    const { from, gas, gasPrice, maxFeePerGas, value } = txParams;
    const balanceWei = BigInt(accounts[toChecksumAddress(from)]!.balance);
    const priceWei = BigInt((isEIP1559Transaction(txParams) ? maxFeePerGas : gasPrice)!);
    // A rate of "1.1" becomes 11n. With a price of 10 gwei and 21,000 gas, the sender then needs
    // 11 gwei × 21,000 plus the layer 1 fee and the value. A balance of exactly that sum is
    // enough.
    const tenths = BigInt(Math.round(Number(rate) * 10));
    return (
      balanceWei < ((priceWei * tenths) / 10n) * BigInt(gas!) + BigInt(layer1GasFee ?? '0x0') + BigInt(value ?? '0x0')
    );
  } catch {
    return false;
  }
}

/**
 * Missing or empty inputs count as zero. The inputs need their "0x", because BigInt reads bare
 * digits as decimal.
 */
export function getHexGasTotal({ gasLimit, gasPrice }: { gasLimit?: string; gasPrice?: string }): Hex {
  return toHex(BigInt(gasLimit || '0x0') * BigInt(gasPrice || '0x0'));
}

/**
 * A result holds either a legacy price or both EIP-1559 fields, while the looser type below
 * accepts any mix as input.
 */
type GasValues = { gasPrice?: Hex } | { maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };
type AnyGasValues = { gasPrice?: Hex; maxFeePerGas?: Hex; maxPriorityFeePerGas?: Hex };

/**
 * The fees of a replacement transaction: the user's choice, but at least the increase that nodes require. Undefined if
 * neither a choice nor the previous fees are known; the controller then raises the old fees itself.
 */
export function getGasValuesForReplacement(
  chosen: AnyGasValues | undefined,
  previous: AnyGasValues | undefined,
  rate: number | string,
): GasValues | undefined {
  // Returns the larger of the chosen fee and the raised previous one. Adding 9 before dividing by
  // 10 rounds up, so the result never falls below the required increase: 10 wei at 1.1 gives (110
  // + 9) / 10 = 11.
  const raise = (key: keyof AnyGasValues): Hex | undefined => {
    const lowestWei = previous?.[key] && (BigInt(previous[key]) * BigInt(Math.round(Number(rate) * 10)) + 9n) / 10n;
    const chosenWei = chosen?.[key] && BigInt(chosen[key]);
    // Without a previous fee, or with one of zero, there is no lower bound and the choice is
    // returned unchanged.
    if (!lowestWei) return chosen?.[key];
    return toHex(chosenWei && chosenWei > lowestWei ? chosenWei : lowestWei);
  };
  const maxFeePerGas = raise('maxFeePerGas');
  const maxPriorityFeePerGas = raise('maxPriorityFeePerGas');
  // Both fields are needed for an EIP-1559 result; with one alone, the legacy price decides.
  if (maxFeePerGas && maxPriorityFeePerGas) return { maxFeePerGas, maxPriorityFeePerGas };
  const gasPrice = raise('gasPrice');
  return gasPrice ? { gasPrice } : undefined;
}

/** The minimum and maximum cost of an EIP-1559 transaction. The hex values may lack their "0x". */
export function calculateEIP1559GasFeeHexes({
  gasLimitHex,
  estimatedGasLimitHex,
  estimatedBaseFeeHex,
  suggestedMaxFeePerGasHex,
  suggestedMaxPriorityFeePerGasHex,
}: {
  gasLimitHex: string;
  estimatedGasLimitHex?: string;
  estimatedBaseFeeHex: string;
  suggestedMaxFeePerGasHex: string;
  suggestedMaxPriorityFeePerGasHex: string;
}) {
  const gasLimit = readHex(gasLimitHex);
  const tip = readHex(suggestedMaxPriorityFeePerGasHex);
  const price = readHex(estimatedBaseFeeHex) + tip;
  // With a limit of 100, a base fee of 10, a tip of 2 and a maximum of 30, the minimum is 12 × 100
  // = 1200 and the maximum 30 × 100 = 3000. An estimated gas limit lowers just the minimum; the
  // maximum uses the full limit.
  return {
    estimatedBaseFee_PLUS_suggestedMaxPriorityFeePerGasHex: toHex(price),
    maxPriorityFeePerGasTimesGasLimitHex: toHex(tip * gasLimit),
    gasFeeMinHex: toHex(price * (estimatedGasLimitHex ? readHex(estimatedGasLimitHex) : gasLimit)),
    gasFeeMaxHex: toHex(readHex(suggestedMaxFeePerGasHex) * gasLimit),
  };
}

type EIP1559Amounts = {
  value: string;
  nativeCurrency: string;
  currentCurrency: string;
  conversionRate: number;
  /**
   * The native, fiat and hex fields must describe the same fee, since each form is summed
   * separately and never compared with the others.
   */
  gasFeeMinNative: string;
  gasFeeMaxNative: string;
  gasFeeMinConversion: number;
  gasFeeMaxConversion: number;
  gasFeeMinHex: string;
  gasFeeMaxHex: string;
};

/** The sum of fee and value in native coins, in fiat and in wei. */
export function calculateAmountsEIP1559({
  value = '0x0',
  nativeCurrency,
  currentCurrency,
  conversionRate,
  ...fees
}: EIP1559Amounts) {
  // The value is read as hex wei. Its native and fiat forms are rounded before they are added,
  // whereas the hex totals are exact.
  const source = { fromNumericBase: 'hex', fromDenomination: 'WEI', fromCurrency: nativeCurrency } as const;
  const valueNative = conversionUtil(value, { ...source, numberOfDecimals: 6 });
  const valueConversion = conversionUtil(value, {
    ...source,
    conversionRate,
    numberOfDecimals: 2,
    toCurrency: currentCurrency,
  });
  return {
    totalMinNative: new BigNumber(fees.gasFeeMinNative).plus(valueNative).toFixed(),
    totalMinConversion: new BigNumber(fees.gasFeeMinConversion).plus(valueConversion).toNumber(),
    totalMinHex: toHex(readHex(fees.gasFeeMinHex) + readHex(value)),
    totalMaxNative: new BigNumber(fees.gasFeeMaxNative).plus(valueNative).toFixed(),
    totalMaxConversion: new BigNumber(fees.gasFeeMaxConversion).plus(valueConversion).toNumber(),
    totalMaxHex: toHex(readHex(fees.gasFeeMaxHex) + readHex(value)),
  };
}

type Totals = {
  nativeCurrency: string;
  currentCurrency: string;
  totalMinNative: string | number;
  totalMinConversion: string | number;
  totalMaxNative: string | number;
  totalMaxConversion: string | number;
};
type TotalTexts = [minNative: string, minFiat: string, maxNative: string, maxFiat: string];

export function calculateEthEIP1559(totals: Totals): TotalTexts {
  const { formatCurrency } = getFormatters();
  const { nativeCurrency, currentCurrency } = totals;
  // Write all digits: rounding down, as for balances, would understate the cost.
  const formatCost = (cost: string | number) => `${formatAmountMaxPrecision(locale, String(cost))} ${nativeCurrency}`;
  return [
    formatCost(totals.totalMinNative),
    formatCurrency(totals.totalMinConversion, currentCurrency),
    formatCost(totals.totalMaxNative),
    formatCurrency(totals.totalMaxConversion, currentCurrency),
  ];
}

export function calculateERC20EIP1559({
  conversionRate,
  exchangeRate,
  tokenAmount,
  symbol,
  ...totals
}: Totals & {
  conversionRate: number;
  /** The token's price in the native currency. */
  exchangeRate: number | undefined;
  tokenAmount: string;
  symbol: string;
}): TotalTexts {
  // Ten tokens at 0.001 native coins each and a rate of 2000 are worth 20 in fiat. Without an
  // exchange rate the tokens count as zero, and the fiat texts show the fee totals alone.
  const tokenFiat = new BigNumber(tokenAmount || 0).times(exchangeRate ?? 0).times(conversionRate);
  const [minNative, minFiat, maxNative, maxFiat] = calculateEthEIP1559({
    ...totals,
    totalMinConversion: tokenFiat.plus(totals.totalMinConversion).toFixed(2),
    totalMaxConversion: tokenFiat.plus(totals.totalMaxConversion).toFixed(2),
  });
  // Tokens and native coins cannot be summed, so the token amount is put in front of the native
  // text, while the fiat amounts are merged.
  const token = `${tokenAmount} ${symbol}`;
  return [`${token} + ${minNative}`, minFiat, `${token} + ${maxNative}`, maxFiat];
}
