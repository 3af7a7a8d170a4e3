/*
 * Parses the signing nonces for position releases and redemptions. Each exported parser passes its
 * expected type and purpose to one shared reader, so a nonce issued for one action is refused for
 * the other.
 */
import { requireVornDateTime, requireVornObject, requireVornString, requireVornWholeNumber } from '../fields';
import { parseVornTypedData } from '../typedData';
import { invalidVornField } from '../VornApiError';
import type { VornPositionReleaseNonce, VornRedemptionNonce, VornSigningNonce } from './types';

type Chain = { chainId: number };

export function parsePositionReleaseNonce(answer: unknown, config: Chain) {
  const form = { primaryType: 'PositionRelease', purpose: 'POSITION_RELEASE', label: 'position release' } as const;
  // The cast narrows `primaryType` to its literal, which holds because the shared reader returns
  // the value passed in `form`.
  return parseSigningNonce(answer, config, form) as VornPositionReleaseNonce;
}

export function parseRedemptionNonce(answer: unknown, config: Chain) {
  const form = { primaryType: 'Redemption', purpose: 'REDEMPTION', label: 'redemption' } as const;
  return parseSigningNonce(answer, config, form) as VornRedemptionNonce;
}

type Form = Pick<VornSigningNonce, 'primaryType' | 'purpose'> & { label: string };

function parseSigningNonce(answer: unknown, config: Chain, { primaryType, purpose, label }: Form): VornSigningNonce {
  const data = requireVornObject(answer, `${label} signing nonce`);
  requireVornString(data.primaryType, `${label} primaryType`);
  // A nonce answer serves as a template without a message. The empty one, placed last, replaces
  // any message in the answer; the real message is built later from the terms.
  const { domain, types } = parseVornTypedData({ ...data, message: {} }, primaryType, config);
  if (data.purpose !== purpose) throw invalidVornField(`${label} purpose`);
  return {
    purpose,
    nonce: requireVornString(data.nonce, `${label} nonce`),
    deadline: requireVornWholeNumber(data.deadline, `${label} deadline`),
    expiresAt: requireVornDateTime(data.expiresAt, `${label} expiresAt`),
    expiresIn: requireVornWholeNumber(data.expiresIn, `${label} expiresIn`),
    primaryType,
    domain,
    types,
  };
}
