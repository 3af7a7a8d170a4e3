import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

/** Whether there are traders to follow. */
export const selectSocialLeaderboardEnabled = (state: RootState): boolean =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state).aiSocialLeaderboardEnabled) ?? false;
