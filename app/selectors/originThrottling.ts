import { isYoungerThan } from '@nembra/controller-host';
import type { RootState } from '~/store/types';

/** After this many rejections in a row, a site is blocked. */
export const NUMBER_OF_REJECTIONS_THRESHOLD = 3;
const BLOCKED_FOR_MS = 60_000;

export function selectIsOriginBlockedForRPCRequests(state: RootState, origin: string): boolean {
  const entry = state.originThrottling.origins[origin];
  if (!entry || entry.rejections < NUMBER_OF_REJECTIONS_THRESHOLD) return false;
  return isYoungerThan(BLOCKED_FOR_MS + 1, entry.lastRejection);
}
