import { createGateSelector } from '~/util/remoteFeatureFlag';

export const selectVipProgramEnabled = createGateSelector('vipProgramEnabled');
/** Whether the programme pays for a member's first prediction. */
export const selectRewardsFirstPredictOnUsEnabled = createGateSelector('rewardsFirstPredictOnUsEnabled');
