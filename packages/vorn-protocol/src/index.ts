/** The rules, contracts and back-end answers of the VORN programme. */

/** The ABIs of the programme's tokens and contracts. */
export { VORN_DAILY_POOL_ABI, VORN_EXCHANGE_ABI, VORN_STAKING_ABI, VORN_TOKEN_ABI } from './abis';
export { parseVornAnnouncements } from './commerce/announcements';
/** Reads what the back end answers of its records, and refuses one that is not of this wallet, token and chain. */
export { parseClaimOrder, parseClaimQuote } from './commerce/claims';
/** What an order is paid with, and the checks of a quote and of the order that is made from it. */
export {
  assertOrderMatchesQuote,
  assertOrderQuoteMatchesPaymentConfig,
  getVornExpectedPaymentLegs,
  getVornPaymentLegs,
  isVornPaymentLegPaid,
  parseOrder,
  parseOrderQuote,
  VORN_PAYMENT_TERMS_CHANGED,
  VORN_USDT_ASSET_ID,
} from './commerce/orders';
export { getVornPositionAvailable, parsePoints, parsePosition } from './commerce/positions';
export { parseWalletPurchase } from './commerce/purchases';
export {
  buildVornRedemptionAuthorization,
  buildVornRedemptionTypedData,
  parseRedemptionOrder,
  parseRedemptionQuote,
} from './commerce/redemptions';
export { buildVornPositionReleaseTypedData, parsePositionRelease } from './commerce/releases';
export { getVornSettlementSymbol } from './commerce/settlementSymbol';
export { parsePositionReleaseNonce, parseRedemptionNonce } from './commerce/signingNonces';
export type * from './commerce/types';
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
export { parseVornBalances, type VornBalancesAnswer } from './earning/balances';
/** The daily pool: what the back end says of it, and why it may refuse. */
export {
  assertVornV5BusinessScope,
  getVornDailyPoolScope,
  isScopedVornDailyPool,
  parseVornDailyPoolAccount,
  parseVornDailyPoolConfig,
  parseVornDailyPoolRecordsPage,
  supportsVornDailyPoolWalletWithdrawal,
  type VornDailyPoolAccount,
  type VornDailyPoolConfig,
  type VornDailyPoolRecord,
  type VornDailyPoolRecordsPage,
  type VornDailyPoolScope,
  VornPoolRecordKind,
} from './earning/dailyPool';
/** What the programme has paid the wallet, in sum and entry by entry. */
export {
  parseVornEarningsLedgerPage,
  parseVornEarningsSummary,
  readVornV5EarningsScope,
  type VornBusinessScope,
  type VornEarningsCalculation,
  type VornEarningsCategory,
  type VornEarningsLedgerItem,
  type VornEarningsLedgerPage,
  type VornEarningsSummary,
} from './earning/earnings';
/** Points that the back end keeps, and the terms under which they are claimed as VORN. */
export {
  buildVornPrivateClaimTypedData,
  getVornPrivateClaimSalt,
  getVornPrivatePointsScopeKey,
  hashVornPrivateClaim,
  parsePrivateClaim,
  parseVornPrivatePointsAccount,
  parseVornPrivatePointsLedger,
  type VornPrivateClaim,
  type VornPrivatePointsAccount,
  type VornPrivatePointsCategory,
  type VornPrivatePointsEntry,
  type VornPrivatePointsLedgerPage,
  verifyPrivateClaimDigest,
} from './earning/privatePoints';
export { PRIVATE_POINT_DECIMALS, parseVornPrivatePointsScope } from './earning/privatePointsScope';
/** The staking pools, and what a wallet has done there. */
export {
  parseVornStakingPools,
  parseVornStakingRecordsPage,
  parseVornStakingSummary,
  type VornStakingAsset,
  type VornStakingPool,
  type VornStakingRecord,
  type VornStakingRecordStatus,
  type VornStakingRecordsPage,
  type VornStakingSummary,
} from './earning/staking';
export {
  parseVornTeam,
  requireDirectReferralWallets,
  requireRawAmount,
  type VornDirectReferral,
  type VornTeam,
} from './earning/team';
export { VornDailyPoolError, type VornDailyPoolErrorCode } from './earning/VornDailyPoolError';
/** Reads one field of an answer, or fails with its label. */
export {
  isAbsent,
  isDateTime,
  isHash,
  isPositiveInteger,
  isVornAddress,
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
  requireVornPositiveAmount,
  requireVornPrice,
  requireVornRawAmount,
  requireVornString,
  requireVornWholeNumber,
  type VornFieldReader,
} from './fields';
/** Fails unless an answer names what was asked for. */
export {
  assertAddressMatches,
  assertIdMatches,
  assertSessionContext,
  assertTransactionProofMatches,
} from './matches';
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
/** What the back end calls the steps of its records, and which of them are the last. */
export {
  isFinalVornStatus,
  VornOrderStatus,
  VornPaymentLegStatus,
  VornPaymentStatus,
  VornPayoutStatus,
  VornPositionStatus,
  VornPrivateClaimStatus,
  VornPurchaseStatus,
  VornRedemptionStatus,
} from './statuses';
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
