import { correctedNow } from '@nembra/controller-host';
import type { PerpsNetwork } from '../types/records';

/** The exchange refuses nonces that are further ahead of its time. */
const FURTHEST_AHEAD_MS = 24 * 3_600_000;

/** The latest nonce of each signer, on each network. It outlives the clients, which are recreated. */
const latestNonces = new Map<string, number>();

/**
 * The number of the signer's next action: the time, or the next number after the latest one. The exchange accepts each
 * only once, and none far from its own time.
 */
export function createNonce(network: PerpsNetwork, signer: string): number {
  const key = `${network}|${signer.toLowerCase()}`;
  const now = correctedNow();
  const latest = latestNonces.get(key) ?? 0;
  // A nonce from too far ahead was refused, before the phone's wrong clock was corrected.
  const nonce = latest >= now && latest < now + FURTHEST_AHEAD_MS ? latest + 1 : now;
  latestNonces.set(key, nonce);
  return nonce;
}
