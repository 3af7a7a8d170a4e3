export const bottomNavTexts = {
  activity: 'Activity',
  browser: 'Browser',
  ecosystem: 'Ecosystem',
  home: 'Wallet',
  money: 'Money',
  rewards: 'Rewards',
  settings: 'Settings',
  swap: 'Trade',
  trade: 'Trade',
  trending: 'Trending',
  yield: 'Yield',
} as const;
