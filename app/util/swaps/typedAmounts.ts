import { BigNumber } from 'bignumber.js';
import { trimTrailingZeros } from './values';

const FIAT_INPUT_DECIMALS = 2;
const SECONDARY_TOKEN_AMOUNT_DECIMALS = 5;

/** Parses a typed amount, such as "1."; undefined for a text without digits. */
export function readTypedAmount(text: string | undefined): BigNumber | undefined {
  return text && /^(\d+\.?\d*|\.\d+)$/.test(text) ? new BigNumber(text.replace(/\.$/, '')) : undefined;
}

const write = (amount: BigNumber, decimals: number, rounding: BigNumber.RoundingMode): string | undefined =>
  amount.isFinite() ? trimTrailingZeros(amount.decimalPlaces(decimals, rounding).toFixed()) : undefined;

/** Converts a typed token amount to fiat, for the input field. */
export function formatFiatInputAmount(
  tokenAmount: string | undefined,
  tokenFiatRate: number | undefined,
): string | undefined {
  const amount = readTypedAmount(tokenAmount);
  return amount && tokenFiatRate
    ? write(amount.times(tokenFiatRate), FIAT_INPUT_DECIMALS, BigNumber.ROUND_HALF_UP)
    : undefined;
}

/** Converts a typed fiat amount to tokens, rounded down so that no more is sent than was typed. */
export function formatTokenInputAmountFromFiat({
  fiatAmount,
  tokenFiatRate,
  tokenDecimals,
}: {
  fiatAmount: string | undefined;
  tokenFiatRate: number | undefined;
  tokenDecimals: number | undefined;
}): string | undefined {
  const amount = readTypedAmount(fiatAmount);
  if (!amount || !tokenFiatRate || tokenDecimals === undefined) return undefined;
  // The default of 20 decimals is too imprecise for an expensive token with many decimals.
  const Precise = BigNumber.clone({ DECIMAL_PLACES: tokenDecimals + 2, ROUNDING_MODE: BigNumber.ROUND_DOWN });
  return write(new Precise(amount).div(tokenFiatRate), tokenDecimals, BigNumber.ROUND_DOWN);
}

export function formatSecondaryTokenAmount(tokenAmount: string | undefined): string | undefined {
  const amount = readTypedAmount(tokenAmount);
  return amount && write(amount, SECONDARY_TOKEN_AMOUNT_DECIMALS, BigNumber.ROUND_DOWN);
}

/** A share of the balance, rounded down. At least `reserve` stays in the account, such as the fee in native coins. */
export function takeShareOfBalance({
  balance,
  percent,
  reserve,
  decimals = 18,
}: {
  balance: string | undefined;
  percent: number;
  /** The least amount that must stay in the account. */
  reserve?: string;
  decimals: number | undefined;
}): string | undefined {
  if (balance === undefined) return undefined;
  const share = new BigNumber(balance).times(percent).div(100);
  const most = new BigNumber(balance).minus(reserve ?? 0);
  const amount = BigNumber.max(0, BigNumber.min(share, most)).decimalPlaces(decimals, BigNumber.ROUND_DOWN);
  return amount.isZero() ? undefined : amount.toFixed();
}
