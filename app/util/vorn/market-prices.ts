/*
 * Reads an asset's market prices from the back end, as single prices or as candles. Both exported
 * functions hand a reader for one entry to a shared fetch, which drops the entries whose reader
 * throws. A failed request, or an answer that is not a list, rejects the whole call instead.
 */
import { requireVornDateTime, requireVornList, requireVornObject, requireVornPrice } from '@nembra/vorn-protocol';
import { fetchVornData } from './api';

export type VornPriceEntry = { priceUsd: string; observedAt: string };
export type VornPriceCandle = { openedAt: string; open: string; high: string; low: string; close: string };

export function getVornMarketPriceHistory(assetId: string, days: number): Promise<VornPriceEntry[]> {
  return fetchSeries('history', assetId, days, ({ priceUsd, observedAt }) => ({
    priceUsd: readPrice(priceUsd),
    // Keep a price without a date: the chart can still draw it.
    observedAt: typeof observedAt === 'string' ? observedAt : '',
  }));
}

export function getVornMarketPriceCandles(assetId: string, days: number): Promise<VornPriceCandle[]> {
  return fetchSeries('candles', assetId, days, ({ openedAt, open, high, low, close }) => ({
    openedAt: requireVornDateTime(openedAt, 'market price openedAt'),
    open: readPrice(open),
    high: readPrice(high),
    low: readPrice(low),
    close: readPrice(close),
  }));
}

/** More than a month of prices every five minutes. */
const MOST_ENTRIES = 10_000;

/** Skips entries that cannot be parsed. */
async function fetchSeries<Entry>(
  series: 'history' | 'candles',
  assetId: string,
  days: number,
  read: (entry: Record<string, unknown>) => Entry,
): Promise<Entry[]> {
  const path = `/api/v1/public/market-prices/${encodeURIComponent(assetId)}/${series}?days=${days}` as const;
  const label = `market price ${series}`;
  // Keeps the end of the list: of 10,300 entries, the first 300 are dropped.
  const entries = requireVornList(await fetchVornData(path), label).slice(-MOST_ENTRIES);
  return entries.flatMap((entry) => {
    try {
      return [read(requireVornObject(entry, label))];
    } catch {
      // flatMap flattens the empty array to nothing, so one field that fails its check costs the
      // whole candle, and no gap is left.
      return [];
    }
  });
}

/**
 * A number such as 1.5 becomes '1.5' before the check; other types reach it unchanged.
 */
const readPrice = (value: unknown) =>
  requireVornPrice(typeof value === 'number' ? String(value) : value, 'market price');
