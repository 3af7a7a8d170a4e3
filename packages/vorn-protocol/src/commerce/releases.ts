/*
 * Builds the typed data for releasing VORN from a position and parses the release record that
 * comes back. The two halves share no state. The parser compares owner, token and chain with the
 * session and the configuration before it reads the remaining fields.
 */
import { withoutUndefined } from '@nembra/primitives';
import type { VornPublicConfig } from '../config/types';
import {
  fieldsOf,
  requireVornAddress,
  requireVornChainId,
  requireVornDateTime,
  requireVornHash,
  requireVornObject,
  requireVornPositiveAmount,
  requireVornRawAmount,
  requireVornString,
} from '../fields';
import { assertAddressMatches, assertChainMatches } from '../matches';
import type { VornTypedData } from '../typedData';
import type { VornPositionRelease, VornPositionReleaseNonce } from './types';

/** The typed data that the wallet signs to release VORN from a position. */
export function buildVornPositionReleaseTypedData(
  { chainId, vornToken }: VornPublicConfig,
  owner: string,
  positionId: string,
  vornAmount: string,
  vornRecipient: string,
  requestId: string,
  { types, primaryType, domain, nonce, deadline }: VornPositionReleaseNonce,
): VornTypedData {
  // Chain and token come from the configuration, the rest from the caller. Five parameters in a
  // row are plain strings, so the type checker cannot notice two that are swapped; keep the order
  // at call sites.
  const terms = { chainId, positionId, owner, vornToken, vornAmount, vornRecipient };
  // Only the nonce and the deadline enter the message from the nonce object; its types and domain
  // stay beside the message.
  return { types, primaryType, domain, message: { ...terms, requestId, nonce, deadline: String(deadline) } };
}

export function parsePositionRelease(answer: unknown, config: VornPublicConfig, wallet: string): VornPositionRelease {
  const label = 'position release';
  const outer = requireVornObject(answer, label);
  // Accepts a bare release or one wrapped in `release`: `{ release: { id: "r1" } }` and `{ id:
  // "r1" }` both yield the id "r1". A null `release` falls back to the outer object.
  const { data, required, optional } = fieldsOf(outer.release ?? outer, `${label} item`);
  const owner = requireVornAddress(data.owner, `${label} owner`);
  const vornToken = requireVornAddress(data.vornToken, `${label} VORN token`);
  const chainId = requireVornChainId(data.chainId, label);
  assertAddressMatches(owner, wallet, `${label} owner`);
  assertAddressMatches(vornToken, config.vornToken, `${label} VORN token`);
  assertChainMatches(chainId, config, label);
  // `txHash` is the one optional field, and its key is left out when it is absent.
  return withoutUndefined({
    id: required('id', requireVornString),
    positionId: required('positionId', requireVornString),
    owner,
    chainId,
    vornToken,
    vornFromAddress: requireVornAddress(data.vornFromAddress, `${label} source`),
    vornAmount: required('vornAmount', requireVornPositiveAmount),
    principalAmountUsdt: required('principalAmountUsdt', requireVornRawAmount),
    vornRecipient: requireVornAddress(data.vornRecipient, `${label} recipient`),
    status: required('status', requireVornString),
    requestId: required('requestId', requireVornString),
    txHash: optional('txHash', requireVornHash),
    createdAt: required('createdAt', requireVornDateTime),
  });
}
