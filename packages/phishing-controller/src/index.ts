/** Checks sites, addresses and tokens against lists of known fraud. */

export {
  getDefaultPhishingControllerState,
  PhishingController,
  type PhishingControllerOptions,
} from './PhishingController';
export {
  type AddressMatch,
  type AddressScanResult,
  AddressScanResultType,
  type PhishingControllerActions,
  type PhishingControllerEvents,
  type PhishingControllerMessenger,
  type PhishingControllerMethods,
  type PhishingControllerState,
  RecommendedAction,
  type Scanned,
  type TokenScanResult,
  TokenScanResultType,
  type UrlScanResult,
} from './types';
