import { findByAddress } from '../host';
import type { PredictPositionRecord } from '../types/account';
import type { PredictControllerState } from '../types/state';

type Claims = Pick<PredictControllerState, 'claimablePositions' | 'claimedOutcomeIds'>;

/** The positions of an account's latest claim, which can be fewer than the venue lists as won. */
export function findClaimedPositions(
  { claimablePositions, claimedOutcomeIds }: Claims,
  address: string,
): readonly PredictPositionRecord[] {
  const claimable = findByAddress(claimablePositions, address) ?? [];
  const outcomeIds = findByAddress(claimedOutcomeIds, address);
  return outcomeIds ? claimable.filter(({ outcomeId }) => outcomeIds.includes(outcomeId)) : claimable;
}
