import type { RootState } from '~/store/types';
import { selectRemoteFeatureFlags, validatedVersionGatedFeatureFlag } from '~/util/remoteFeatureFlag';

const isOn = (key: string) => (state: RootState) =>
  validatedVersionGatedFeatureFlag(selectRemoteFeatureFlags(state)[key]) ?? false;

/** Whether there are VIP members. */
export const selectVipProgramEnabled = isOn('vipProgramEnabled');
/** Whether the programme pays somebody's first prediction. */
export const selectRewardsFirstPredictOnUsEnabled = isOn('rewardsFirstPredictOnUsEnabled');
