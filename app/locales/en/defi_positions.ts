export const defiPositionsTexts = {
  supply: 'Supplied',
  stake: 'Staked',
  borrow: 'Borrowed',
  reward: 'Rewards',
  empty: 'What you lend, stake or borrow in other apps appears here.',
  old: 'These amounts may be old. The service isn’t answering.',
  partly_priced: 'Some without a price',
  unavailable: 'Your positions couldn’t be loaded. Your money is safe.',
} as const;
