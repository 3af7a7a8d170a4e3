import { correctedNow } from '@nembra/controller-host';
import type { RwaData } from '~/util/assets';

/** Whether a real-world asset can be traded at a time. False when its opening hours cannot be read. */
export function isMarketOpen({ market, nextPause }: RwaData, now = correctedNow()): boolean {
  const opens = toTime(market?.nextOpen);
  const closes = toTime(market?.nextClose);
  if (opens === undefined || closes === undefined) return false;
  // If the next closing comes before the next opening, the market was open when these times were sent.
  const isInHours = closes > opens ? now >= opens && now < closes : now < closes || now >= opens;

  const start = toTime(nextPause?.start);
  const end = toTime(nextPause?.end);
  const isPaused = (start ?? end) !== undefined && now >= (start ?? -Infinity) && now < (end ?? Infinity);
  return isInHours && !isPaused;
}

function toTime(text: string | null | undefined): number | undefined {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? undefined : time;
}
