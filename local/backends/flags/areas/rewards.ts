const on = { enabled: true, minimumVersion: '0.0.0' };

export const rewardsFlags = {
  vipProgramEnabled: on,
  rewardsFirstPredictOnUsEnabled: on,
};
