/** Parses the VORN programme's responses, and contains its rules and contract ABIs. */

/** The ABIs of the programme's tokens and contracts. */
export { VORN_DAILY_POOL_ABI, VORN_EXCHANGE_ABI, VORN_STAKING_ABI, VORN_TOKEN_ABI } from './abis';
export { parseVornAnnouncements } from './commerce/announcements';
/** Parse orders, claims and other records, and refuse those of another wallet, token or chain. */
export { parseClaimOrder, parseClaimQuote } from './commerce/claims';
/** The payments of an order, and the checks of its quote and of the order itself. */
export {
  assertOrderMatchesQuote,
  assertOrderQuoteMatchesPaymentConfig,
  getVornPaymentLegs,
  isVornPaymentLegPaid,
  parseOrder,
  parseOrderQuote,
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
/** Parse the public configuration, or one of its parts. */
export { parsePublicConfig, parseVornMarketPrices } from './config/parsePublicConfig';
export { parsePaymentAssets, parsePaymentModes, parsePaymentRoutes } from './config/payment';
/** Computed from the configuration: routes, amounts to pay, settlement data and prices. */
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
/** The daily pool: the back end's responses and the reasons for a refusal. */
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
/** The wallet's earnings: totals and single entries. */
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
/** Points that the back end keeps, and the terms for claiming them as VORN. */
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
/** The staking pools and the wallet's staking history. */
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
/** Read one field of a response, or throw with its label. */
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
/** Throw unless a response matches the request. */
export {
  assertAddressMatches,
  assertIdMatches,
  assertSessionContext,
  assertTransactionProofMatches,
} from './matches';
/** The rules of the referral tree, and a wallet's position in it. */
export {
  checkVornBinding,
  isInVornTree,
  isValidVornReferralAddress,
  parseReferralConfig,
  parseVornReferralProfile,
  type VornReferralConfig,
  VornReferralErrorCode,
  type VornReferralMode,
  type VornReferralProfile,
} from './referral';
/** Parses the session that a sign-in or a renewal returns. */
export { parseVornAuthSession, type VornWalletSession } from './session';
/** Refuses to sign any message except this wallet's sign-in to this back end. */
export { requireVornSignInMessage, type VornSignInContext } from './signInMessage';
/** The statuses of the back end's records, and which of them are final. */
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
/** The typed data that a wallet signs for the programme, and the check of typed data from the back end. */
export {
  parseVornTypedData,
  VORN_TYPED_DATA_DOMAIN,
  VORN_TYPED_DATA_SCHEMAS,
  type VornPrimaryType,
  type VornTypedData,
  type VornTypedField,
} from './typedData';
export { invalidVornField, isRejectedSession, VornApiError } from './VornApiError';
