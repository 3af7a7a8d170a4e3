export {
  buildVornApproveTransaction,
  buildVornEnableAutoCompoundTransaction,
  buildVornStakeTransaction,
  buildVornStakingCall,
  buildVornTokenTransferTransaction,
  buildVornWithdrawTransaction,
  type VornTransactionParams,
} from './buildTransactions';
export {
  isVornPaymentUnsent,
  normalizeVornPaymentError,
  type VornAmount,
  VornPaymentError,
  type VornPaymentErrorCode,
  VornShortfallError,
  VornTransactionFailedError,
  VornTransactionPendingError,
  VornWalletContextChangedError,
} from './errors';
export {
  findPendingVornTransaction,
  type PendingVornStage,
  type PendingVornTransaction,
} from './findPendingVornTransaction';
export { parseVornAmount } from './parseVornAmount';
export { preflightVornTokenTransfer, type VornPreflight, type VornTransferRequest } from './preflightVornTokenTransfer';
export {
  readTokenDecimals,
  readVornBlock,
  readVornStake,
  readVornTokenBalances,
  readVornTokenState,
  type VornStake,
  type VornTokenState,
} from './readChain';
export {
  getVornReceiptStatus,
  getVornTransactionReceipt,
  getVornTransferProofFromReceipt,
  type VornTransferProof,
  withProviderRequestTimeout,
} from './receipts';
export { requireVornDelivery } from './requireVornDelivery';
export {
  stakeVornWithApproval,
  submitVornTokenTransfer,
  submitVornTransaction,
  VORN_EARNING_STEPS,
  type VornEarningStep,
  type VornTransferInformation,
} from './submission';
export {
  getTrackedTransaction,
  isFailedVornTransactionStatus,
  recoverVornTokenTransferHash,
  waitForSuccessfulVornTransaction,
} from './tracking';
export { verifyVornContractDeployments } from './verifyVornContractDeployments';
