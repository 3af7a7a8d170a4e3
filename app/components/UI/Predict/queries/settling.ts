import { correctedNow } from '@nembra/controller-host';

const OFTEN_MS = 3_000;
const SELDOM_MS = 30_000;

/** When to ask again what has become of something whose time ends then: soon after the end, and ever less often later. */
export function getSettlingDelay(endMs: number, now = correctedNow()): number {
  if (!(endMs > 0)) return SELDOM_MS;
  const wait = now < endMs ? endMs - now + 500 : (now - endMs) / 4;
  return Math.min(SELDOM_MS, Math.max(OFTEN_MS, wait));
}
