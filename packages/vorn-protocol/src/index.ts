/** The ABI of the programme's tokens. */
export { VORN_TOKEN_ABI } from './abis';
/** Checks the public configuration whole, or one of its parts. */
export { parsePublicConfig, parseVornMarketPrices } from './config/parsePublicConfig';
export { parsePaymentAssets, parsePaymentModes, parsePaymentRoutes } from './config/payment';
/** Computes from the configuration: routes, amounts to pay, settlement data and prices. */
export {
  calculateVornPaymentAssetAmountRaw,
  getVornPaymentRoute,
  getVornUsdtSettlementConfig,
  getVornWalletTokenFiatValue,
  getVornWalletTokenPriceUsd,
  requireVornUsdtSettlementConfig,
} from './config/pricing';
export { DEFAULT_VORN_TEAM_RULES, parseOptionalPositiveInteger, parseVornTeamTierList } from './config/teamRules';
export type * from './config/types';
/** Reads one field of an answer, or fails with its label. */
export {
  isAbsent,
  isDateTime,
  isHash,
  isPositiveDecimal,
  isPositiveInteger,
  isVornAddress,
  omitAbsent,
  readOptional,
  requireVornAddress,
  requireVornBasisPoints,
  requireVornBoolean,
  requireVornChainId,
  requireVornDateTime,
  requireVornDecimals,
  requireVornHash,
  requireVornList,
  requireVornObject,
  requireVornPrice,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
  type VornFieldReader,
} from './fields';
/** The rules of the referral tree, and a wallet's place in it. */
export {
  checkVornBinding,
  isInVornTree,
  isValidVornReferralAddress,
  parseReferralConfig,
  parseVornReferralProfile,
  VORN_REFERRAL_MODES,
  type VornReferralConfig,
  VornReferralErrorCode,
  type VornReferralMode,
  type VornReferralProfile,
} from './referral';
/** Checks the session that a sign-in or a renewal gives. */
export { parseVornAuthSession, type VornWalletSession } from './session';
/** Refuses every text to be signed that is not this wallet's sign-in to this back end. */
export { requireVornSignInMessage, type VornSignInContext } from './signInMessage';
/** What the back end calls the steps of orders and redemptions. */
export { VornOrderStatus, VornPaymentStatus, VornRedemptionStatus } from './statuses';
/** The forms that a wallet signs for the programme, and the check of one that the back end hands out. */
export {
  parseVornTypedData,
  VORN_TYPED_DATA_DOMAIN,
  VORN_TYPED_DATA_SCHEMAS,
  type VornPrimaryType,
  type VornTypedData,
  type VornTypedField,
} from './typedData';
export { invalidVornField, VornApiError } from './VornApiError';
