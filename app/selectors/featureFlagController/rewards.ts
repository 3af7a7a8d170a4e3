import { createGateSelector } from '~/util/remoteFeatureFlag';

/** Whether there are VIP members. */
export const selectVipProgramEnabled = createGateSelector('vipProgramEnabled');
/** Whether the programme pays somebody's first prediction. */
export const selectRewardsFirstPredictOnUsEnabled = createGateSelector('rewardsFirstPredictOnUsEnabled');
