import { BigNumber } from 'bignumber.js';
import { trimTrailingZeros } from './values';

const FIAT_INPUT_DECIMALS = 2;
const SECONDARY_TOKEN_AMOUNT_DECIMALS = 5;

/** The amount in a typed text, such as "1."; nothing for one without a digit. */
export function readTypedAmount(text: string | undefined): BigNumber | undefined {
  return text && /^(\d+\.?\d*|\.\d+)$/.test(text) ? new BigNumber(text.replace(/\.$/, '')) : undefined;
}

const write = (amount: BigNumber, decimals: number, rounding: BigNumber.RoundingMode): string | undefined =>
  amount.isFinite() ? trimTrailingZeros(amount.decimalPlaces(decimals, rounding).toFixed()) : undefined;

/** What a typed token amount is worth, as it would be typed. */
export function formatFiatInputAmount(
  tokenAmount: string | undefined,
  tokenFiatRate: number | undefined,
): string | undefined {
  const amount = readTypedAmount(tokenAmount);
  return amount && tokenFiatRate
    ? write(amount.times(tokenFiatRate), FIAT_INPUT_DECIMALS, BigNumber.ROUND_HALF_UP)
    : undefined;
}

/** Cut, never rounded up: no more leaves than was typed. */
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
  // The usual twenty decimals of a division are too few for a dear token with many.
  const Precise = BigNumber.clone({ DECIMAL_PLACES: tokenDecimals + 2, ROUNDING_MODE: BigNumber.ROUND_DOWN });
  return write(new Precise(amount).div(tokenFiatRate), tokenDecimals, BigNumber.ROUND_DOWN);
}

export function formatSecondaryTokenAmount(tokenAmount: string | undefined): string | undefined {
  const amount = readTypedAmount(tokenAmount);
  return amount && write(amount, SECONDARY_TOKEN_AMOUNT_DECIMALS, BigNumber.ROUND_DOWN);
}

/** Cut, never rounded up. All of a coin leaves its fee behind. */
export function takeShareOfBalance({
  balance,
  percent,
  reserve,
  decimals = 18,
}: {
  balance: string | undefined;
  percent: number;
  /** What has to stay. */
  reserve?: string;
  decimals: number | undefined;
}): string | undefined {
  if (balance === undefined) return undefined;
  const share = new BigNumber(balance).times(percent).div(100);
  const most = new BigNumber(balance).minus(reserve ?? 0);
  const amount = BigNumber.max(0, BigNumber.min(share, most)).decimalPlaces(decimals, BigNumber.ROUND_DOWN);
  return amount.isZero() ? undefined : amount.toFixed();
}
