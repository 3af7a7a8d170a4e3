import { correctedNow } from '@nembra/controller-host';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { isCryptoUpDown } from '../feeds/marketFilters';

/** The period of an "up or down" market, in milliseconds. */
export type Stretch = {
  /** For example "BTC". */
  coin: string;
  startMs: number;
  endMs: number;
  /** The venue's name for periods of this length. */
  variant: string;
};
export type StretchPhase = 'coming' | 'live' | 'ended';

const VARIANTS: Readonly<Record<number, string>> = {
  5: 'fiveminute',
  15: 'fifteen',
  60: 'hourly',
  240: 'fourhour',
  1440: 'daily',
};

/** The coin and the period of a market. Undefined for all other kinds of markets. */
export function getStretch(
  market: Pick<PredictMarketRecord, 'series' | 'startTime' | 'endDate'> | undefined,
): Stretch | undefined {
  if (!market || !isCryptoUpDown(market)) return undefined;
  const coin = market.series[0]!.slug!.split('-up-or-down-')[0]!.toUpperCase();
  const [startMs, endMs] = [Date.parse(market.startTime ?? ''), Date.parse(market.endDate ?? '')];
  const variant = VARIANTS[Math.round((endMs - startMs) / 60_000)];
  return variant && coin ? { coin, startMs, endMs, variant } : undefined;
}

export function getStretchPhase(
  { startMs, endMs }: Pick<Stretch, 'startMs' | 'endMs'>,
  now = correctedNow(),
): StretchPhase {
  if (now >= endMs) return 'ended';
  return now >= startMs ? 'live' : 'coming';
}
