export * from './addSampleStakingContract';
export * from './sampleAccounts';
export * from './stopClock';
export * from './TestRootMessenger';
