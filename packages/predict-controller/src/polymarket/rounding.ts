import { BigNumber } from 'bignumber.js';
import { COLLATERAL_TOKEN_DECIMALS } from '../constants';
import { type OrderPreview, Side } from '../types/account';

/** Decimal places of prices, of the amount that an order gives, and of the amount that it gets. */
export type RoundConfig = { price: number; size: number; amount: number };

const ROUNDING_CONFIG: Readonly<Record<string, RoundConfig>> = {
  '0.1': { price: 1, size: 2, amount: 3 },
  '0.01': { price: 2, size: 2, amount: 4 },
  '0.005': { price: 3, size: 2, amount: 5 },
  '0.0025': { price: 4, size: 2, amount: 6 },
  '0.001': { price: 3, size: 2, amount: 5 },
  '0.0001': { price: 4, size: 2, amount: 6 },
};
const SIZE_DECIMALS = 2;
/** Errors of doubles appear only far behind the relevant decimals. */
const GUARD_DECIMALS = 4;

export function getTickSizeRoundConfig({ tickSize: given }: { tickSize: unknown }): {
  tickSize: string;
  roundConfig: RoundConfig;
} {
  const tickSize = normalizeTickSizeCandidate(given);
  if (tickSize === undefined) throw new Error(`Invalid Polymarket tick size: ${given ?? 'missing'}`);
  const known = Object.hasOwn(ROUNDING_CONFIG, tickSize) ? ROUNDING_CONFIG[tickSize] : undefined;
  if (known) return { tickSize, roundConfig: known };
  const price = new BigNumber(tickSize).decimalPlaces() ?? 0;
  const amount = Math.min(price + 2, COLLATERAL_TOKEN_DECIMALS);
  return { tickSize, roundConfig: { price, size: SIZE_DECIMALS, amount } };
}

function normalizeTickSizeCandidate(candidate: unknown): string | undefined {
  if (typeof candidate !== 'string' && typeof candidate !== 'number') return undefined;
  return Number(candidate) > 0 && Number(candidate) < 1 ? new BigNumber(candidate).toFixed() : undefined;
}

/** Rounds down; but an amount that is exact in decimals does not change. */
export function roundOrderAmount({ amount, decimals }: { amount: number; decimals: number }): number {
  return new BigNumber(amount)
    .decimalPlaces(decimals + GUARD_DECIMALS, BigNumber.ROUND_HALF_UP)
    .decimalPlaces(decimals, BigNumber.ROUND_DOWN)
    .toNumber();
}

/** In millionths, as decimal text. */
export const toBaseUnits = (amount: number): string =>
  new BigNumber(amount).shiftedBy(COLLATERAL_TOKEN_DECIMALS).integerValue(BigNumber.ROUND_DOWN).toFixed();

/**
 * A purchase always asks for more shares than the dollars that it spends, or its worst price would be a full dollar.
 */
export function getMinAmountReceivedWithSlippage(
  preview: Pick<OrderPreview, 'side' | 'slippage' | 'maxAmountSpent' | 'minAmountReceived' | 'tickSize'>,
): number {
  const base = preview.minAmountReceived * (1 - preview.slippage);
  return preview.side === Side.SELL ? base : Math.max(base, preview.maxAmountSpent + preview.tickSize);
}
