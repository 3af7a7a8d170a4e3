import { requireVornDateTime, requireVornList, requireVornObject, requireVornPrice } from '@nembra/vorn-protocol';
import { fetchVornData } from './api';

export type VornPricePoint = { priceUsd: string; observedAt: string };
export type VornPriceCandle = { openedAt: string; open: string; high: string; low: string; close: string };

export async function getVornMarketPriceHistory(assetId: string, days: number): Promise<VornPricePoint[]> {
  return (await fetchSeries('history', assetId, days)).map(({ priceUsd, observedAt }) => ({
    priceUsd: readPrice(priceUsd),
    observedAt: requireVornDateTime(observedAt, 'market price observedAt'),
  }));
}

export async function getVornMarketPriceCandles(assetId: string, days: number): Promise<VornPriceCandle[]> {
  return (await fetchSeries('candles', assetId, days)).map(({ openedAt, open, high, low, close }) => ({
    openedAt: requireVornDateTime(openedAt, 'market price openedAt'),
    open: readPrice(open),
    high: readPrice(high),
    low: readPrice(low),
    close: readPrice(close),
  }));
}

async function fetchSeries(series: 'history' | 'candles', assetId: string, days: number) {
  const data = await fetchVornData(
    `/api/v1/public/market-prices/${encodeURIComponent(assetId)}/${series}?days=${days}`,
  );
  const label = `market price ${series}`;
  return requireVornList(data, label).map((entry) => requireVornObject(entry, label));
}

const readPrice = (value: unknown) =>
  requireVornPrice(typeof value === 'number' ? String(value) : value, 'market price');
