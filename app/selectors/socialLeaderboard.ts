import type { RootState } from '~/store/types';
import { createGateSelector } from '~/util/remoteFeatureFlag';

const NOBODY: readonly string[] = Object.freeze([]);

export const selectSocialLeaderboardEnabled = createGateSelector('aiSocialLeaderboardEnabled');
/** Whether the user may leave the leaderboard. */
export const selectSocialLeaderboardOptFlowEnabled = createGateSelector('aiSocialLeaderboardOptFlowEnabled');
export const selectSocialLeaderboardPerpsEnabled = createGateSelector('aiSocialLeaderboardPerpsEnabled');
export const selectAiSocialLeaderboardOnboardingEnabled = createGateSelector('aiSocialLeaderboardOnboardingEnabled');
/** Whether changed notification preferences must be reported to the back end. */
export const selectAiSocialAusCacheRefreshEnabled = createGateSelector('aiSocialAusCacheRefreshEnabled');

/** The traders whom the user follows. */
export const selectFollowingProfileIds = (state: RootState): readonly string[] =>
  state.engine.backgroundState.SocialController?.followingProfileIds ?? NOBODY;

/** The last value that the back end has confirmed. There is no request to read it. */
export const selectIsOnLeaderboard = (state: RootState): boolean =>
  state.engine.backgroundState.SocialController?.isOnLeaderboard ?? true;
