import { correctedNow } from '@nembra/controller-host';
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { isCryptoUpDown } from '../feeds/marketFilters';

/** The time for which a market asks whether a coin rises, in milliseconds. */
export type Stretch = {
  /** Such as "BTC". */
  coin: string;
  startMs: number;
  endMs: number;
  /** What the venue calls stretches of this length. */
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

/** Which coin a market is about, and when. Nothing for any other kind of market. */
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
