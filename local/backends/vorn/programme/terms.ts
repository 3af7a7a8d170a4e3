import { parseUnits } from 'viem/utils';
import { VORN_PRICE_USDT, vornTokens } from '../../../chain/vornTokens';

export const RATE_VERSION = 'local-1';
export const POINT_DECIMALS = 18;
export const MIN_ORDER_USDT = '10000000';

export const QUOTE_LIFE_MS = 60_000;
/** Counts from the creation of a record. It leaves users enough time to read the confirmation. */
export const PAYMENT_WINDOW_MS = 20 * 60_000;

const ONE_VORN = 10n ** BigInt(vornTokens.vorn.decimals);
const PRICE = parseUnits(VORN_PRICE_USDT, vornTokens.usdt.decimals);
const POINTS_PER_VORN = 10n;
const REDEMPTION_FEE_BPS = 100n;

export const toVorn = (usdtRaw: bigint) => (usdtRaw * ONE_VORN) / PRICE;
export const toUsdt = (vornRaw: bigint) => (vornRaw * PRICE) / ONE_VORN;
export const toVornOfPoints = (pointsRaw: bigint) => pointsRaw / POINTS_PER_VORN;
/** The redemption fee, rounded up. */
export const redemptionFee = (usdtRaw: bigint) => (usdtRaw * REDEMPTION_FEE_BPS + 9999n) / 10_000n;
