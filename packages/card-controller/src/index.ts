/** The user's payment card: sign-in, order, spending limit and purchases, for each issuer. */

export type { CardUser } from './baanx/account';
export { BaanxProvider, type BaanxProviderOptions } from './baanx/BaanxProvider';
export { type BaanxConfig, BaanxService, mapCountryToLocation } from './baanx/BaanxService';
export {
  type CardOrder,
  type CardRegistration,
  type CardRegistrationSettings,
  CardSDK,
  type EmailVerification,
  type PersonalDetails,
  type PhoneNumber,
  type PhoneVerification,
  type PhysicalAddress,
} from './baanx/CardSDK';
export {
  CardController,
  type CardControllerOptions,
  type CardFailure,
  type CardPlatform,
  DEFAULT_CARD_PROVIDER_ID,
  getDefaultCardControllerState,
} from './CardController';
export { type CardLegalDocument, type CardRegion, CardService, type SupportedRegions } from './CardService';
export {
  type CardOnboardingProgress,
  type CardOnboardingStore,
  type CardTokenStore,
  createCardOnboardingStore,
  createCardTokenStore,
} from './createSecretStore';
export {
  CardApiError,
  CardError,
  CardErrorType,
  CardProviderError,
  CardProviderErrorCode,
  isAnswerLost,
  isCardAuthTokenError,
  mapApiError,
} from './errors';
export {
  type CardFeatureFlag,
  getSupportedTokensByChainId,
  isCardContract,
  isKnownApproval,
  isKnownCardToken,
  readCardFeatureFlag,
  type UsableFlagToken,
} from './flags';
export { UNLIMITED_SPENDING_AMOUNT } from './fundingStatus';
export {
  buildDelegationTokenList,
  type CardFundingToken,
  FundingStatus,
  sortCardFundingTokens,
  toCardFundingToken,
} from './fundingTokens';
export {
  getImmersveFundingToken,
  type ImmersveConfig,
  type ImmersveFundingToken,
  type ImmersveProgramConfig,
} from './immersve/config';
export { ImmersveProvider, type ImmersveProviderOptions } from './immersve/ImmersveProvider';
export { ImmersveService } from './immersve/ImmersveService';
export {
  deriveNextImmersveAction,
  type NextImmersveAction,
  readSpendingPrerequisites,
  resolveImmersveFundingSourceId,
  type SpendingPrerequisite,
} from './immersve/nextAction';
export { CardEntryPoint, isLinkFlowOrigin, type LinkFlowOrigin } from './linkFlowOrigin';
export { getCurrencyMinorUnits, minorUnitsToDecimal } from './minorUnits';
export {
  type CardNetworkName,
  caipChainIdToNetwork,
  cardNetworkInfos,
  networkToCaipChainId,
  SUPPORTED_ASSET_NETWORKS,
  TIVRA_CAIP_CHAIN_ID,
} from './networks';
export { type CardNode, encodeErc20ApproveCalldata, findNode, readErc20AllowanceAndBalance } from './node';
export { isSameFundingAsset } from './orderAssets';
export type { CardProvider } from './provider';
export type * from './records';
export {
  CardMerchantCategory,
  CardProviderIds,
  CardStatus,
  CardTransactionStatus,
  CardTransactionType,
  CardType,
  emptyCardHomeData,
  FundingAssetStatus,
} from './records';
export { type CardRequest, requestJson } from './requestJson';
export { buildCardResidencyRegion, isCardResidencyInBlockedRegions } from './residency';
export { decodeCardCursor, encodeCardCursor } from './transactionCursor';
export type * from './types';
