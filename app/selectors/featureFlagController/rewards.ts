import { createGateSelector } from '~/util/remoteFeatureFlag';

/** Whether the VIP programme is available. */
export const selectVipProgramEnabled = createGateSelector('vipProgramEnabled');
/** Whether the programme pays for a member's first prediction. */
export const selectRewardsFirstPredictOnUsEnabled = createGateSelector('rewardsFirstPredictOnUsEnabled');
