export { getCallsStatus } from './getCallsStatus';
export { type CapabilitiesHooks, getCapabilities } from './getCapabilities';
export { walletGetCallsStatus, walletGetCapabilities, walletSendCalls } from './handlers';
export {
  dedupeAuxiliaryFundsRequiredAssets,
  type Eip5792Messenger,
  getAccountKeyringType,
  processSendCalls,
} from './processSendCalls';
export {
  type AssetRequest,
  type CallsStatus,
  EIP5792ErrorCode,
  EIP7682ErrorCode,
  GetCallsStatusCode,
  type RequiredAsset,
  type SendCalls,
  type SendCallsHooks,
  type SendCallsResult,
} from './types';
