export { getCardSDK } from './getCardSDK';
export { approveImmersveFunding, type ImmersveApproval } from './immersveFunding';
export { forgetOnboardingProgress, keepOnboardingProgress, readOnboardingProgress } from './onboardingProgress';
export { resolveBaanxConfig } from './resolveBaanxConfig';
export { resolveImmersveConfig } from './resolveImmersveConfig';
export { signForCard, signInWithAccount } from './signInWithAccount';
export { spendFirst } from './spendFirst';
export {
  ApprovalRefusedError,
  type ApprovalSteps,
  describeApprovalUnderWay,
  describeWaitingApproval,
  finishSpendingDelegation,
  isForSameToken,
  readAllowance,
  type SpendingDelegation,
  submitSpendingDelegation,
  UserCancelledError,
} from './spendingDelegation';
export { toMoneyAccountShares } from './toMoneyAccountShares';
