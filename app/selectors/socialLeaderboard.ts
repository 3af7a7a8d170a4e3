import type { RootState } from '~/store/types';
import { createGateSelector } from '~/util/remoteFeatureFlag';

const NOBODY: readonly string[] = Object.freeze([]);

/** Whether there are traders to follow. */
export const selectSocialLeaderboardEnabled = createGateSelector('aiSocialLeaderboardEnabled');
/** Whether the user may leave the leaderboard. */
export const selectSocialLeaderboardOptFlowEnabled = createGateSelector('aiSocialLeaderboardOptFlowEnabled');
export const selectSocialLeaderboardPerpsEnabled = createGateSelector('aiSocialLeaderboardPerpsEnabled');
export const selectAiSocialLeaderboardOnboardingEnabled = createGateSelector('aiSocialLeaderboardOnboardingEnabled');
/** Whether the back end has to be told of changed notification preferences. */
export const selectAiSocialAusCacheRefreshEnabled = createGateSelector('aiSocialAusCacheRefreshEnabled');

/** The traders whom the user follows. */
export const selectFollowingProfileIds = (state: RootState): readonly string[] =>
  state.engine.backgroundState.SocialController?.followingProfileIds ?? NOBODY;

/** What the back end has confirmed last: it cannot be asked. */
export const selectIsOnLeaderboard = (state: RootState): boolean =>
  state.engine.backgroundState.SocialController?.isOnLeaderboard ?? true;
