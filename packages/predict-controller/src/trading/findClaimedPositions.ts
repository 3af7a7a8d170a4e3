import { findByAddress } from '../host';
import type { PredictPositionRecord } from '../types/account';
import type { PredictControllerState } from '../types/state';

type Claims = Pick<PredictControllerState, 'claimablePositions' | 'claimedOutcomeIds'>;

/** What the latest claim of an account is for. It can be less than what the venue lists as won. */
export function findClaimedPositions(
  { claimablePositions, claimedOutcomeIds }: Claims,
  address: string,
): readonly PredictPositionRecord[] {
  const claimable = findByAddress(claimablePositions, address) ?? [];
  const outcomeIds = findByAddress(claimedOutcomeIds, address);
  return outcomeIds ? claimable.filter(({ outcomeId }) => outcomeIds.includes(outcomeId)) : claimable;
}
