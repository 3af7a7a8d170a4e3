import { correctedNow } from '@nembra/controller-host';
import type { PerpsNetwork } from '../types/records';

/** The exchange refuses nonces that are further ahead of its time. */
const FURTHEST_AHEAD_MS = 24 * 3_600_000;

/** The latest nonce of each signer, on each network. It outlives the clients, which are recreated. */
const latestNonces = new Map<string, number>();
/** The shared nonces that this phone has used, with their networks and signers. */
const sharedNonces = new Set<string>();

/**
 * The number of the signer's next action: the time, or the next number after the latest one. The exchange accepts each
 * only once, and none far from its own time.
 */
export function createNonce(network: PerpsNetwork, signer: string): number {
  const key = `${network}|${signer.toLowerCase()}`;
  const now = correctedNow();
  const latest = latestNonces.get(key) ?? 0;
  // A nonce from too far ahead was refused, before the phone's wrong clock was corrected.
  let nonce = latest >= now && latest < now + FURTHEST_AHEAD_MS ? latest + 1 : now;
  while (sharedNonces.has(`${key}|${nonce}`)) nonce += 1;
  latestNonces.set(key, nonce);
  return nonce;
}

const SHARED_FOR_MS = 10_000;

/**
 * The number of an action that is described by `what`. For some seconds it is the same on all phones with the account,
 * so that the exchange takes only one of two equal actions that are confirmed at the same moment. If this phone has used
 * the number already, the user wants the same again, and the action gets its own.
 */
export function createSharedNonce(network: PerpsNetwork, signer: string, what: string): number {
  const next = (Math.floor(correctedNow() / SHARED_FOR_MS) + 1) * SHARED_FOR_MS;
  let place = 0;
  for (const sign of what) place = (place * 31 + sign.charCodeAt(0)) % SHARED_FOR_MS;
  const key = `${network}|${signer.toLowerCase()}|${next + place}`;
  if (sharedNonces.has(key)) return createNonce(network, signer);
  sharedNonces.add(key);
  return next + place;
}
