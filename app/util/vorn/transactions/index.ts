export {
  buildVornApproveTransaction,
  buildVornEnableAutoCompoundTransaction,
  buildVornStakeTransaction,
  buildVornTokenTransferTransaction,
  buildVornWithdrawTransaction,
  type VornTransactionParams,
} from './buildTransactions';
export {
  normalizeVornPaymentError,
  VornPaymentError,
  type VornPaymentErrorCode,
  VornTransactionFailedError,
  VornTransactionPendingError,
  VornWalletContextChangedError,
} from './errors';
export { parseVornAmount } from './parseVornAmount';
export { preflightVornTokenTransfer, type VornPreflight, type VornTransferRequest } from './preflightVornTokenTransfer';
export { readVornTokenState, type VornTokenState } from './readChain';
export { verifyVornContractDeployments } from './verifyVornContractDeployments';
