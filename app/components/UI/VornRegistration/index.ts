export * from './InviterField';
export * from './ReferralSummary';
export * from './registerNewWallet';
export * from './useStoredVornProfile';
export * from './useVornInviterPolicy';
export * from './VornRegistrationNotice';
export * from './VornWalletRegistrationGate';
export * from './VornWalletRegistrationProvider';
