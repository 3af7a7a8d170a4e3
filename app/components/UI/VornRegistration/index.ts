export { explainVorn } from './explainVorn';
export { InviterField, type InviterFieldProps } from './InviterField';
export { ReferralSummary } from './ReferralSummary';
export { registerNewWallet } from './registerNewWallet';
export { useStoredVornProfile } from './useStoredVornProfile';
export { type InviterPolicyResult, inviterPolicyQuery, useVornInviterPolicy } from './useVornInviterPolicy';
export { VornRegistrationNotice } from './VornRegistrationNotice';
export { VornWalletRegistrationGate } from './VornWalletRegistrationGate';
export {
  useVornWalletRegistrationContext,
  type VornWalletRegistration,
  VornWalletRegistrationProvider,
} from './VornWalletRegistrationProvider';
