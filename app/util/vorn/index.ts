export {
  fetchVornData,
  readVornApiData,
  readVornApiEnvelope,
  requestVornApi,
  type VornRequestInit,
  type VornRequestOptions,
  type VornResponse,
} from './api';
export {
  createVornReturnToSourceActionId,
  getVornReturnToSourceStage,
  isVornReturnToSourceActionId,
  isVornReturnToSourceTransaction,
  VORN_RETURN_TO_SOURCE_ACTION_ID_PREFIX,
  type VornReturnToSourceStage,
} from './confirmation-navigation';
export {
  DEFAULT_VORN_API_BASE_URL,
  getVornApiBaseUrl,
  isVornDistribution,
  VORN_WALLET_BALANCE_INTERVAL_MS,
  VORN_WALLET_DISCOVERY_INTERVAL_MS,
  VORN_WALLET_DISCOVERY_RETRY_MS,
} from './distribution';
export { formatVornInputAmount, formatVornRawAmount } from './format-amounts';
export { isVornOrderBurnTransaction } from './isVornOrderBurnTransaction';
export {
  getVornMarketPriceCandles,
  getVornMarketPriceHistory,
  type VornPriceCandle,
  type VornPriceEntry,
} from './market-prices';
export {
  attachVornOrderPayment,
  cancelVornOrder,
  cancelVornOrderQuote,
  createVornOrder,
  createVornOrderQuote,
  getVornOrder,
  getVornOrders,
  getVornPoints,
  getVornPositions,
  type VornOrdersPage,
} from './orders';
export {
  createVornClaim,
  createVornClaimQuote,
  createVornPositionRelease,
  getVornClaim,
  getVornPositionRelease,
  getVornPositionReleaseNonce,
} from './payouts';
export { getVornFailoverRpcUrls, getVornPublicConfig } from './public-config';
export { withVornReadTimeout } from './read-timeout';
export {
  attachVornRedemptionDeposit,
  createVornRedemption,
  createVornRedemptionQuote,
  getVornRedemption,
  getVornRedemptionNonce,
  prepareVornRedemptionPayment,
} from './redemptions';
export {
  createVornSiweNonce,
  createVornWalletSession,
  getVornReferralConfig,
  getVornReferralProfile,
  refreshVornWalletSession,
  type SignVornMessage,
  type VornSiweNonce,
  verifyVornSiwe,
} from './referrals';
export {
  getErrorKey,
  getRegisteredVornProfile,
  getVornInviterPolicy,
  isVornRegistered,
  recogniseVornWallet,
  registerVornWallet,
  signInVornWalletAgain,
  signVornMessage,
  type VornInviterPolicy,
  type VornRegistration,
} from './registration';
export {
  getStoredVornRegistrationNetwork,
  storeVornRegistrationNetwork,
  type VornRegistrationNetwork,
} from './registration-network';
export {
  clearVornSessions,
  forgetVornWallet,
  getStoredVornReferralProfile,
  hasStoredVornSession,
  storeVornSession,
  subscribeToVornSessions,
  watchForErasure,
  withRestoredVornSession,
} from './session-storage';
export { getVornNetworkFingerprint, toVornWalletNetwork } from './toVornWalletNetwork';
export {
  buildVornApproveTransaction,
  buildVornEnableAutoCompoundTransaction,
  buildVornStakeTransaction,
  buildVornTokenTransferTransaction,
  buildVornWithdrawTransaction,
  findPendingVornTransaction,
  getTrackedTransaction,
  getVornReceiptStatus,
  getVornTransactionReceipt,
  getVornTransferProofFromReceipt,
  isFailedVornTransactionStatus,
  normalizeVornPaymentError,
  type PendingVornStage,
  type PendingVornTransaction,
  parseVornAmount,
  preflightVornTokenTransfer,
  readVornTokenState,
  recoverVornTokenTransferHash,
  stakeVornWithApproval,
  submitVornTokenTransfer,
  submitVornTransaction,
  VornPaymentError,
  type VornPaymentErrorCode,
  type VornPreflight,
  type VornTokenState,
  VornTransactionFailedError,
  type VornTransactionParams,
  VornTransactionPendingError,
  type VornTransferInformation,
  type VornTransferProof,
  type VornTransferRequest,
  VornWalletContextChangedError,
  verifyVornContractDeployments,
  waitForSuccessfulVornTransaction,
  withProviderRequestTimeout,
} from './transactions';
export {
  createVornWalletPurchase,
  readVornWalletPurchase,
  updateVornWalletPurchase,
  type VornPurchaseAction,
} from './wallet-purchases';
