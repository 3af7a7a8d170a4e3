import { detail, isObject, TimeMsSchema, tryParseJson } from '@nembra/primitives';
import * as v from 'valibot';
import { ensureError, PREDICT_ERROR_CODES } from '../errors';
import { fetchWithTimeout, requestJson } from './fetchWithTimeout';
import { getClobEndpoint, reportFailure } from './platform';

type ClobPlace = { clobVersion?: 'v1' | 'v2'; clobBaseUrl?: string };

const MarketInfoSchema = v.looseObject({
  /** The market's own fee; absent when there is none. */
  fd: detail(
    v.object({
      r: v.pipe(v.number(), v.minValue(0), v.maxValue(10)),
      e: v.pipe(v.number(), v.minValue(0), v.maxValue(10)),
    }),
  ),
});
export type ClobMarketInfo = v.InferOutput<typeof MarketInfoSchema>;

const NumberTextSchema = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform(Number),
  v.check((value) => Number.isFinite(value) && value > 0),
);
const LevelSchema = v.object({ price: v.string(), size: v.string() });
const OrderBookSchema = v.object({
  asset_id: v.optional(v.string()),
  asks: v.array(LevelSchema),
  bids: v.array(LevelSchema),
  tick_size: v.union([v.string(), v.number()]),
  min_order_size: v.optional(detail(NumberTextSchema)),
  neg_risk: v.boolean(),
  timestamp: detail(v.pipe(v.union([v.string(), v.number()]), v.transform(readTime), TimeMsSchema)),
});
/** On each side, the best level is the last one. */
export type ClobOrderBook = v.InferOutput<typeof OrderBookSchema>;
export type BookLevel = v.InferOutput<typeof LevelSchema>;

function readTime(time: string | number): number {
  return Number.isNaN(Number(time)) ? Date.parse(String(time)) : Number(time);
}

const marketInfos = new Map<string, ClobMarketInfo>();
const reportedKeys = new Set<string>();

const getInfoKey = ({ conditionId, ...place }: ClobPlace & { conditionId: string }) =>
  `${getClobEndpoint(place)}:${conditionId}`;

/** The fees of a market, cached. */
export async function getClobMarketInfo(request: ClobPlace & { conditionId: string }): Promise<ClobMarketInfo> {
  const key = getInfoKey(request);
  const known = marketInfos.get(key);
  if (known) return known;
  const { conditionId, ...place } = request;
  const url = `${getClobEndpoint(place)}/clob-markets/${encodeURIComponent(conditionId)}`;
  const info = v.safeParse(MarketInfoSchema, await requestJson(url, 'Failed to get CLOB market info'));
  if (!info.success) throw new Error('Invalid CLOB market info response');
  marketInfos.set(key, info.output);
  reportedKeys.delete(key);
  return info.output;
}

export async function getClobMarketInfoSafe(
  request: ClobPlace & { conditionId: string },
): Promise<ClobMarketInfo | undefined> {
  try {
    return await getClobMarketInfo(request);
  } catch (error) {
    const key = getInfoKey(request);
    if (!reportedKeys.has(key)) reportFailure('getClobMarketInfo', error, { conditionId: request.conditionId });
    reportedKeys.add(key);
    return undefined;
  }
}

export async function getOrderBook({ tokenId, ...place }: ClobPlace & { tokenId: string }): Promise<ClobOrderBook> {
  const { ok, text } = await fetchWithTimeout(`${getClobEndpoint(place)}/book?token_id=${encodeURIComponent(tokenId)}`);
  const answer = tryParseJson(text);
  if (ok) {
    const book = v.safeParse(OrderBookSchema, answer);
    // The prices of another token would become the limit of an order.
    if (book.success && (book.output.asset_id ?? tokenId) === tokenId) return book.output;
  }
  const error = isObject(answer) ? answer.error : undefined;
  if (error === 'No orderbook exists for the requested token id') {
    throw new Error(PREDICT_ERROR_CODES.PREVIEW_NO_ORDER_BOOK);
  }
  throw ensureError(typeof error === 'string' && error ? error : PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE);
}
