import { correctedNow } from '@nembra/controller-host';
import { BigNumber } from 'bignumber.js';
import { MINIMUM_BET } from '../constants';
import { PREDICT_ERROR_CODES } from '../errors';
import type { PredictFeeCollection } from '../schemas';
import { type FeeBreakdown, type OrderPreview, Side } from '../types/account';
import type { PreviewMaxBuyOrderParams, PreviewOrderParams } from '../types/provider';
import { type BookLevel, type ClobMarketInfo, type ClobOrderBook, getClobMarketInfoSafe, getOrderBook } from './books';
import { getMinAmountReceivedWithSlippage, getTickSizeRoundConfig, roundOrderAmount } from './rounding';

/** How much worse than its preview an order may be filled, as a fraction. */
export const SLIPPAGE_BUY = 0.05;
export const SLIPPAGE_SELL = 0.05;
const TOLERANCE = 1e-8;

type Token = { marketId: string; outcomeId: string; outcomeTokenId: string };
type Place = { isV2?: boolean; clobBaseUrl?: string };
type Fees = { feeCollection?: PredictFeeCollection };

const roundFee = (amount: number) => Math.round(amount * 1e6) / 1e6;

/** The fees of the wallet and its partner for a purchase. */
export async function calculateFees({
  feeCollection,
  marketId,
  userBetAmount,
}: Fees & { marketId: string; userBetAmount: number }): Promise<FeeBreakdown> {
  if (!feeCollection?.enabled || feeCollection.waiveList.includes(marketId)) return NO_FEES;
  const { nembraFee: nembraRate, providerFee: providerRate, collector, executors, permit2Enabled } = feeCollection;
  return {
    nembraFee: userBetAmount * nembraRate,
    providerFee: userBetAmount * providerRate,
    totalFee: roundFee(userBetAmount * nembraRate + userBetAmount * providerRate),
    totalFeePercentage: (nembraRate + providerRate) * 100,
    collector,
    executors,
    permit2Enabled,
  };
}

const NO_FEES: FeeBreakdown = {
  nembraFee: 0,
  providerFee: 0,
  totalFee: 0,
  totalFeePercentage: 0,
  collector: '0x0',
  executors: [],
  permit2Enabled: false,
};

type FeeRequest = { preview: OrderPreview; marketInfo: ClobMarketInfo | undefined };

/** The highest fee that the venue may charge for a purchase between its best and its worst price. */
export function calculateConservativeBuyMarketFee({ preview, marketInfo }: FeeRequest): number {
  if (preview.side !== Side.BUY || !marketInfo?.fd) return 0;
  const { r: rate, e: exponent } = marketInfo.fd;
  const { maxAmountSpent: dollars, minAmountReceived } = preview;
  const prices = [minAmountReceived, getMinAmountReceivedWithSlippage(preview)].map((shares) => dollars / shares);
  const peak = (exponent - 1) / (2 * exponent - 1);
  return findHighestFee(prices, peak, (price) =>
    calculateMarketFeeAtPrice({ amountUsd: dollars, rate, exponent, price }),
  );
}

export function calculateConservativeSellMarketFee({ preview, marketInfo }: FeeRequest): number {
  if (preview.side !== Side.SELL || !marketInfo?.fd) return 0;
  const { r: rate, e: exponent } = marketInfo.fd;
  const { maxAmountSpent: shares, minAmountReceived } = preview;
  const prices = [minAmountReceived, getMinAmountReceivedWithSlippage(preview)].map((dollars) => dollars / shares);
  return findHighestFee(prices, exponent > 0 ? 0.5 : Number.NaN, (price) =>
    calculateMarketFeeAtPrice({ amountUsd: shares * price, rate, exponent, price }),
  );
}

/** `peak` is the price at which the fee is highest, if it lies within the range. */
function findHighestFee(prices: number[], peak: number, feeAt: (price: number) => number): number {
  const [low, high] = [Math.min(...prices), Math.max(...prices)];
  if (!(low > 0 && high < 1)) return 0;
  const candidates = peak > low && peak < high ? [low, high, peak] : [low, high];
  return Math.round(Math.max(...candidates.map(feeAt)) * 1e5) / 1e5;
}

export function calculateMarketFeeAtPrice({
  amountUsd,
  rate,
  exponent,
  price,
}: {
  amountUsd: number;
  rate: number;
  exponent: number;
  price: number;
}): number {
  return rate * (amountUsd / price) * (price * (1 - price)) ** exponent;
}

type Match = { price: number; size: number };

const readLevels = (levels: readonly BookLevel[]) =>
  levels
    .map(({ price, size }) => ({ price: Number(price), size: Number(size) }))
    .filter(({ price, size }) => price > 0 && price < 1 && size > 0 && Number.isFinite(size))
    .reverse();

/** The shares that an amount of dollars buys; undefined when the book holds too few. */
export function matchBuyOrder({
  asks,
  dollarAmount,
}: {
  asks: readonly BookLevel[];
  dollarAmount: number;
}): Match | undefined {
  const levels = readLevels(asks);
  const [best] = levels;
  if (!best) return undefined;
  let [shares, dollars] = [0, 0];
  for (const { price, size } of levels) {
    if (dollars + size * price > dollarAmount + Number.EPSILON) {
      return { price: best.price, size: shares + (dollarAmount - dollars) / price };
    }
    shares += size;
    dollars += size * price;
  }
  return Math.abs(dollars - dollarAmount) < TOLERANCE ? { price: best.price, size: shares } : undefined;
}

/** The dollars that an amount of shares brings. */
export function matchSellOrder({ bids, shareAmount }: { bids: readonly BookLevel[]; shareAmount: number }): Match {
  const levels = readLevels(bids);
  const [best] = levels;
  if (!best) throw new Error('no order match');
  let [shares, dollars] = [0, 0];
  for (const { price, size } of levels) {
    if (shares + size > shareAmount) return { price: best.price, size: dollars + (shareAmount - shares) * price };
    shares += size;
    dollars += size * price;
  }
  if (Math.abs(shares - shareAmount) < TOLERANCE) return { price: best.price, size: dollars };
  throw new Error('not enough bids to match user share amount');
}

/** One order book, for previews of any amount. */
export type BuyPreviewContext = {
  book: ClobOrderBook;
  marketInfo: ClobMarketInfo | undefined;
  serviceFeesPerDollar: FeeBreakdown;
};

const toPlace = ({ isV2, clobBaseUrl }: Place) => (isV2 ? { clobVersion: 'v2' as const, clobBaseUrl } : {});

async function readMarket({ outcomeId, outcomeTokenId, ...place }: Token & Place) {
  const where = toPlace(place);
  const [book, marketInfo] = await Promise.all([
    getOrderBook({ tokenId: outcomeTokenId, ...where }),
    getClobMarketInfoSafe({ conditionId: outcomeId, ...where }),
  ]);
  return { book, marketInfo };
}

export async function getBuyPreviewContext({
  feeCollection,
  ...request
}: Token & Place & Fees): Promise<BuyPreviewContext | undefined> {
  const { book, marketInfo } = await readMarket(request);
  if (book.asks.length === 0) return undefined;
  const serviceFeesPerDollar = await calculateFees({ feeCollection, marketId: request.marketId, userBetAmount: 1 });
  return { book, marketInfo, serviceFeesPerDollar };
}

export function buildBuyPreviewFromContext({
  size,
  context,
  ...token
}: Token & { size: number; context: BuyPreviewContext }): OrderPreview | undefined {
  const { book, marketInfo, serviceFeesPerDollar } = context;
  const { tickSize, roundConfig } = getTickSizeRoundConfig({ tickSize: book.tick_size });
  const match = matchBuyOrder({ asks: book.asks, dollarAmount: size });
  const maxAmountSpent = roundOrderAmount({ amount: size, decimals: roundConfig.size });
  if (!match || !(maxAmountSpent > 0)) return undefined;
  const nembraFee = maxAmountSpent * serviceFeesPerDollar.nembraFee;
  const providerFee = maxAmountSpent * serviceFeesPerDollar.providerFee;
  const preview: OrderPreview = {
    ...describeBook(token, book),
    side: Side.BUY,
    sharePrice: match.price,
    maxAmountSpent,
    minAmountReceived: roundOrderAmount({ amount: match.size, decimals: roundConfig.amount }),
    slippage: SLIPPAGE_BUY,
    tickSize: Number(tickSize),
  };
  const marketFee = calculateConservativeBuyMarketFee({ preview, marketInfo });
  const totalFee = roundFee(nembraFee + providerFee);
  return { ...preview, fees: { ...serviceFeesPerDollar, nembraFee, providerFee, totalFee, marketFee } };
}

const describeBook = ({ marketId, outcomeId, outcomeTokenId }: Token, book: ClobOrderBook) => ({
  marketId,
  outcomeId,
  outcomeTokenId,
  timestamp: book.timestamp ?? correctedNow(),
  minOrderSize: book.min_order_size ?? 0,
  negRisk: book.neg_risk,
  feeRateBps: '0',
});

/** Rejects with an error code, or with the venue's text, when no such order can be filled. */
export async function previewOrder({
  side,
  size,
  ...request
}: PreviewOrderParams & Place & Fees): Promise<OrderPreview> {
  if (!(size > 0)) throw new Error(PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE);
  if (side === Side.BUY) {
    const context = await getBuyPreviewContext(request);
    const preview = context && buildBuyPreviewFromContext({ ...request, size, context });
    if (!preview) throw new Error(PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE);
    return preview;
  }
  const { book, marketInfo } = await readMarket(request);
  const { tickSize, roundConfig } = getTickSizeRoundConfig({ tickSize: book.tick_size });
  const shares = roundOrderAmount({ amount: size, decimals: roundConfig.size });
  if (!(shares > 0)) throw new Error(PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE);
  const match = matchSellOrder({ bids: book.bids, shareAmount: shares });
  const preview: OrderPreview = {
    ...describeBook(request, book),
    side,
    sharePrice: match.price,
    maxAmountSpent: shares,
    minAmountReceived: roundOrderAmount({ amount: match.size, decimals: roundConfig.amount }),
    slippage: SLIPPAGE_SELL,
    tickSize: Number(tickSize),
  };
  // The wallet charges its fee only for purchases.
  return { ...preview, fees: { ...NO_FEES, marketFee: calculateConservativeSellMarketFee({ preview, marketInfo }) } };
}

/** The largest purchase that a balance covers with its fees. */
export async function previewMaxBuyOrder({
  availableBalance,
  ...request
}: PreviewMaxBuyOrderParams & Place & Fees): Promise<OrderPreview | null> {
  if (!Number.isFinite(availableBalance) || availableBalance <= 0) return null;
  const context = await getBuyPreviewContext(request);
  if (!context) return null;
  const budget = toCents(availableBalance);
  let [low, high] = [1, Math.min(budget, toCents(getBuyLiquidity(context.book.asks)))];
  let best: OrderPreview | null = null;
  while (low <= high) {
    const middle = Math.floor((low + high) / 2);
    const preview = buildBuyPreviewFromContext({ ...request, size: middle / 100, context });
    if (preview && getBuyAllInCostInCents(preview) <= budget) {
      best = preview;
      low = middle + 1;
    } else high = middle - 1;
  }
  return best;
}

const toCents = (dollars: number) => Math.floor(dollars * 100 + TOLERANCE);

export const getBuyLiquidity = (asks: readonly BookLevel[]): number =>
  readLevels(asks).reduce((sum, { price, size }) => sum + price * size, 0);

/** In whole cents, rounded up: with a balance that is a fraction of a cent short, the order would be refused. */
export function getBuyAllInCostInCents({ maxAmountSpent, fees }: OrderPreview): number {
  return new BigNumber(maxAmountSpent)
    .plus(fees?.totalFee ?? 0)
    .plus(fees?.marketFee ?? 0)
    .shiftedBy(2)
    .integerValue(BigNumber.ROUND_CEIL)
    .toNumber();
}

/**
 * How much a payment must bring for a purchase. The market's fee may grow until the money arrives. A larger stake then
 * becomes a little smaller, but the smallest one can't: a cent more covers the fee even if the price falls by ten cents.
 */
export const getBuyPaymentInCents = (preview: OrderPreview): number =>
  getBuyAllInCostInCents(preview) + (preview.maxAmountSpent <= MINIMUM_BET && preview.fees?.marketFee ? 1 : 0);
