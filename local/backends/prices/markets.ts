/*
 * Turns an asset id into a market and derives every other figure from that market's present price.
 * priceBefore is the core: candles, highs, lows and percentage changes all sample it, so they
 * agree with one another. Nothing is stored or random; the same market and age give the same
 * price. Prices stay in dollars until a caller's rate converts them.
 */
import { dollarPrices } from '../../chain/dollarPrices';
import { findSymbol } from '../../chain/findSymbol';

/** Exchange rates: units of each currency for one dollar. */
export const dollarRates: Readonly<Record<string, number>> = {
  usd: 1,
  aud: 1.5,
  brl: 5.5,
  btc: 1 / 100_000,
  cad: 1.4,
  chf: 0.8,
  cny: 7.2,
  eth: 1 / dollarPrices.ETH,
  eur: 0.9,
  gbp: 0.75,
  hkd: 7.8,
  idr: 16_500,
  inr: 88,
  jpy: 150,
  krw: 1400,
  mxn: 18.5,
  ngn: 1500,
  nzd: 1.7,
  php: 58,
  rub: 80,
  sgd: 1.3,
  try: 42,
  uah: 42,
  vnd: 26_000,
};

/** `swing` is the size of the price's movements. */
export type Market = { id: string; price: number; swing: number };

export function findMarket(assetId: string, prices: Readonly<Record<string, number>>): Market | undefined {
  const symbol = findSymbol(assetId) ?? '';
  const price = prices[symbol];
  // A price of 0 counts as no market, like a missing one.
  if (!price) return undefined;
  // The id seeds the waves, so assets with the same symbol share one history shape. A symbol
  // containing USD moves 500 times less.
  return { id: symbol.toLowerCase(), price, swing: symbol.includes('USD') ? 0.002 : 1 };
}

export const HOUR_MS = 3_600_000;
export const DAY_MS = 24 * HOUR_MS;

/**
 * From about 19 minutes to 4.7 years, each roughly three times the one before, so short and long
 * charts both show movement.
 */
const WAVE_LENGTHS_IN_DAYS = [0.013, 0.037, 0.11, 0.31, 0.83, 2.9, 7.7, 23, 67, 190, 530, 1700];

/** A simulated past price, made of overlapping waves. It depends only on the age, so tests can rely on every value. */
export function priceBefore({ id, price, swing }: Market, ageMs: number): number {
  // Hashes the id to a number below 9973 that shifts the waves; eth gives 318, then 1, then 135.
  const seed = [...id].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 9973, 7);
  const waves = WAVE_LENGTHS_IN_DAYS.map((days, index) => {
    const phase = seed * (index + 1);
    // Longer waves are higher, by the square root of their length. Subtracting sin(phase) makes
    // each wave 0 at age 0, so the history ends exactly at the present price.
    return 0.006 * Math.sqrt(days) * (Math.sin((2 * Math.PI * ageMs) / (days * DAY_MS) + phase) - Math.sin(phase));
  });
  // The exponential keeps the result above 0 however far the waves fall.
  return price * Math.exp(swing * waves.reduce((sum, wave) => sum + wave));
}

export const CANDLE_MS: Readonly<Record<string, number>> = {
  '1m': 60_000,
  '5m': 300_000,
  '15m': 900_000,
  '1h': HOUR_MS,
  '4h': 4 * HOUR_MS,
  '1d': DAY_MS,
  '1w': 7 * DAY_MS,
};
const SAMPLES = 8;

/** The candle that starts at a time, consistent with the price history. */
export function candleAt(market: Market, { time, lengthMs, now, rate }: CandlePlace) {
  // An unfinished candle stops at the present, so its close is the current price.
  const end = Math.min(time + lengthMs, now);
  const prices = Array.from({ length: SAMPLES + 1 }, (_, step) => {
    return priceBefore(market, now - (time + ((end - time) * step) / SAMPLES)) * rate;
  });
  const [open, close] = [prices[0]!, prices.at(-1)!];
  // A day's volume matches totalVolume in toMarketData, apart from rounding: a price of 100 gives
  // 3.6e9 dollars a day, or 1.5e8 an hour.
  const volume = ((market.price * 6e9 * 0.06) / Math.sqrt(market.price)) * rate * (lengthMs / DAY_MS);
  // Between 0.4 and 1.4, and fixed by the start time, so a candle keeps its factor when computed
  // again.
  const liveliness = 0.4 + Math.abs(Math.sin(time / lengthMs));
  return { time, open, high: Math.max(...prices), low: Math.min(...prices), close, volume: volume * liveliness };
}

type CandlePlace = { time: number; lengthMs: number; now: number; rate: number };

export function toMarketData(market: Market, rate: number) {
  const price = market.price * rate;
  const before = (ageMs: number) => priceBefore(market, ageMs) * rate;
  const change = (ageMs: number) => (price / before(ageMs) - 1) * 100;
  const day = Array.from({ length: 25 }, (_, hours) => before(hours * HOUR_MS));
  // Includes the day's samples, so the all-time range encloses the daily one.
  const years = [...day, ...Array.from({ length: 60 }, (_, months) => before(months * 30 * DAY_MS))];
  // Falls as the price rises, yet the market cap still grows: a price of 100 gives 6e8 units and a
  // cap of 6e10 dollars.
  const circulatingSupply = Math.round(6e9 / Math.sqrt(market.price));
  return {
    id: market.id,
    price,
    marketCap: price * circulatingSupply,
    dilutedMarketCap: price * circulatingSupply * 1.2,
    totalVolume: price * circulatingSupply * 0.06,
    circulatingSupply,
    allTimeHigh: Math.max(...years) * (1 + market.swing / 5),
    allTimeLow: Math.min(...years) / (1 + market.swing),
    high1d: Math.max(...day),
    low1d: Math.min(...day),
    priceChange1d: price - before(DAY_MS),
    marketCapPercentChange1d: change(DAY_MS),
    pricePercentChange1h: change(HOUR_MS),
    pricePercentChange1d: change(DAY_MS),
    pricePercentChange7d: change(7 * DAY_MS),
    pricePercentChange14d: change(14 * DAY_MS),
    pricePercentChange30d: change(30 * DAY_MS),
    pricePercentChange200d: change(200 * DAY_MS),
    pricePercentChange1y: change(365 * DAY_MS),
  };
}
