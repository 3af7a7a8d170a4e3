const on = { enabled: true, minimumVersion: '1.0.0' };

export const socialFlags = {
  aiSocialLeaderboardEnabled: on,
  aiSocialLeaderboardOptFlowEnabled: on,
  aiSocialLeaderboardPerpsEnabled: on,
  aiSocialLeaderboardOnboardingEnabled: on,
  aiSocialAusCacheRefreshEnabled: on,
};
