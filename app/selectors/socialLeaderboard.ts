import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

const NOBODY: readonly string[] = Object.freeze([]);

/** Whether there are traders to follow. */
export const selectSocialLeaderboardEnabled = (state: RootState): boolean =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state).aiSocialLeaderboardEnabled) ?? false;

/** The traders whom the user follows. Nobody while no controller keeps them. */
export function selectFollowingProfileIds(state: RootState): readonly string[] {
  const { SocialController } = state.engine.backgroundState as {
    SocialController?: { followingProfileIds?: string[] };
  };
  return SocialController?.followingProfileIds ?? NOBODY;
}
