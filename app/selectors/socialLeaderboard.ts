import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

const NOBODY: readonly string[] = Object.freeze([]);

const selectFlag =
  (name: string) =>
  (state: RootState): boolean =>
    validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[name]) ?? false;

/** Whether there are traders to follow. */
export const selectSocialLeaderboardEnabled = selectFlag('aiSocialLeaderboardEnabled');
/** Whether the user may leave the leaderboard. */
export const selectSocialLeaderboardOptFlowEnabled = selectFlag('aiSocialLeaderboardOptFlowEnabled');
export const selectSocialLeaderboardPerpsEnabled = selectFlag('aiSocialLeaderboardPerpsEnabled');
export const selectAiSocialLeaderboardOnboardingEnabled = selectFlag('aiSocialLeaderboardOnboardingEnabled');
/** Whether the back end has to be told of changed notification preferences. */
export const selectAiSocialAusCacheRefreshEnabled = selectFlag('aiSocialAusCacheRefreshEnabled');

/** The traders whom the user follows. */
export const selectFollowingProfileIds = (state: RootState): readonly string[] =>
  state.engine.backgroundState.SocialController?.followingProfileIds ?? NOBODY;

/** What the back end has confirmed last: it cannot be asked. */
export const selectIsOnLeaderboard = (state: RootState): boolean =>
  state.engine.backgroundState.SocialController?.isOnLeaderboard ?? true;
