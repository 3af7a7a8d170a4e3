/**
 * Holds the test ids that the leaderboard rows, separator and skeleton share.
 */
export const CAMPAIGN_LEADERBOARD_SHARED_TEST_IDS = {
  ENTRY_ROW: 'campaign-leaderboard-entry-row',
  PENDING_TAG: 'campaign-leaderboard-pending-tag',
  NEIGHBOR_SEPARATOR: 'campaign-leaderboard-neighbor-separator',
  LOADING: 'campaign-leaderboard-loading',
} as const;
