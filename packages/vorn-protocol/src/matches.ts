/*
 * Compares values returned by the back end with those that were requested or configured, and
 * throws a VornApiError where they differ. The functions return nothing and share no state, so a
 * caller relies on the exception alone. A label, where there is one, only completes the error's
 * text.
 */
import { areAddressesEqual, isSameHex } from '@nembra/primitives';
import type { VornPublicConfig } from './config/types';
import { isVornAddress } from './fields';
import type { VornWalletSession } from './session';
import { VornApiError } from './VornApiError';

export function assertAddressMatches(returned: string, expected: string, label: string): void {
  if (!areAddressesEqual(returned, expected)) throw new VornApiError(`VORN ${label} does not match`);
}

/**
 * Ids are compared character by character, so a different case or a stray space is a mismatch.
 */
export function assertIdMatches(returned: string, requested: string, label: string): void {
  if (returned !== requested) throw new VornApiError(`VORN ${label} does not match`);
}

export function assertChainMatches(returned: number, { chainId }: Pick<VornPublicConfig, 'chainId'>, label: string) {
  if (returned !== chainId) throw new VornApiError(`VORN ${label} chain is invalid`);
}

/** Throws unless the record contains the submitted transfer. */
export function assertTransactionProofMatches(
  returnedHash: string | undefined,
  returnedLogIndex: number | undefined,
  submittedHash: string,
  submittedLogIndex: number,
  label: string,
): void {
  // One transaction can emit several logs, so the hash alone does not identify a transfer. Index 3
  // instead of 5 fails under the same hash, and so does an undefined index.
  if (!isSameHex(returnedHash, submittedHash) || returnedLogIndex !== submittedLogIndex) {
    throw new VornApiError(`VORN ${label} does not match the submitted transaction`);
  }
}

/** Throws unless the session belongs to the configured chain and network. */
export function assertSessionContext(config: VornPublicConfig, session: VornWalletSession): void {
  // The session may use any of these three names. ' OP ' matches 'op' once both are normalised.
  const names = [config.networkProfile, config.environment, config.network].map(normalise);
  const isFit =
    session.chainId === config.chainId &&
    names.includes(normalise(session.network)) &&
    isVornAddress(session.wallet) &&
    session.tokenType === 'Bearer' &&
    /\S/.test(session.accessToken);
  if (!isFit) throw new VornApiError('VORN session does not match public config');
}

const normalise = (name: string) => name.trim().toLowerCase();
