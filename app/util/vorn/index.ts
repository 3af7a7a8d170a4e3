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
  DEFAULT_VORN_API_BASE_URL,
  getVornApiBaseUrl,
  isVornDistribution,
  VORN_WALLET_BALANCE_INTERVAL_MS,
  VORN_WALLET_DISCOVERY_INTERVAL_MS,
  VORN_WALLET_DISCOVERY_RETRY_MS,
} from './distribution';
export {
  getVornMarketPriceCandles,
  getVornMarketPriceHistory,
  type VornPriceCandle,
  type VornPricePoint,
} from './market-prices';
export { getVornFailoverRpcUrls, getVornPublicConfig } from './public-config';
export { withVornReadTimeout } from './read-timeout';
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
  getStoredVornReferralProfile,
  storeVornSession,
  subscribeToVornSessions,
  watchForErasure,
  withRestoredVornSession,
} from './session-storage';
export { toVornWalletNetwork } from './toVornWalletNetwork';
