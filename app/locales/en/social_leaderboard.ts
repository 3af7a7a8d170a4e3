export const socialLeaderboardTexts = {
  signals: {
    all: 'Trading signals',
    threshold_title: 'Smallest trade',
    threshold: 'From {{amount}}',
    traders_title: 'Traders you follow',
    no_traders: 'You follow nobody yet.',
  },
} as const;
