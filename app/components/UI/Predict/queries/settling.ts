import { correctedNow } from '@nembra/controller-host';

const OFTEN_MS = 3_000;
const SELDOM_MS = 30_000;

/** The polling interval for the result of something that ends at `endMs`: short right after the end, longer later. */
export function getSettlingDelay(endMs: number, now = correctedNow()): number {
  if (!(endMs > 0)) return SELDOM_MS;
  const wait = now < endMs ? endMs - now + 500 : (now - endMs) / 4;
  return Math.min(SELDOM_MS, Math.max(OFTEN_MS, wait));
}
