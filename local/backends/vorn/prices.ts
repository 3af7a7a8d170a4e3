import { VORN_PRICE_USDT } from '../../chain/vornTokens';

const DAY_MS = 86_400_000;

/** A simulated past price, in waves that end at the configured price. */
const priceOf = (daysAgo: number) => (Number(VORN_PRICE_USDT) * (1 - Math.sin(daysAgo / 3) / 10)).toFixed(4);
const startOf = (daysAgo: number, now: number) => new Date((Math.floor(now / DAY_MS) - daysAgo) * DAY_MS).toISOString();

/** Prices or candles, one for each day, the oldest first. */
export function priceSeries(series: 'history' | 'candles', days: number, now: number): object[] {
  const length = Math.min(days, 365);
  return Array.from({ length }, (_, index) => {
    const daysAgo = length - 1 - index;
    const [open, close] = [priceOf(daysAgo + 1), priceOf(daysAgo)];
    if (series === 'history') return { priceUsd: close, observedAt: startOf(daysAgo, now) };
    const [low, high] = [open, close].sort();
    return { openedAt: startOf(daysAgo, now), open, high, low, close };
  });
}
