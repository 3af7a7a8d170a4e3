/** Chain ids, asset ids, addresses, amounts, and schemas for data from outside. */

export {
  AnyAccountType,
  BtcAccountType,
  BtcScope,
  EthAccountType,
  EthMethod,
  EthScope,
  type InternalAccount,
  isEvmAccountType,
  type KeyringAccount,
  type KeyringAccountEntropy,
  KeyringAccountEntropyTypeOption,
  type KeyringAccountOptions,
  type KeyringAccountType,
  SolAccountType,
  SolScope,
  TrxAccountType,
  TrxScope,
  XlmAccountType,
  XlmScope,
} from './accounts';
export {
  ADDRESS_LENGTH,
  areAddressesEqual,
  formatAddress,
  type HexAddressOptions,
  isEthAddress,
  isNearlyAddress,
  isSameAddress,
  isValidHexAddress,
  renderFullAddress,
  renderShortAddress,
  resemblesAddress,
  safeToChecksumAddress,
  toChecksumAddress,
  toFormattedAddress,
} from './addresses';
export {
  fastSplit,
  fromTokenMinimalUnit,
  fromTokenMinimalUnitString,
  hexWEIToDecGWEI,
  isWithinSlippage,
  parseAmount,
  safeNumberToBigInt,
  toDecimalString,
  toTokenMinimalUnit,
  type WholeNumber,
} from './amounts';
export {
  type ApprovalRequest,
  ApprovalType,
  ApprovalTypes,
  DIALOG_APPROVAL_TYPES,
  MOXEL_MANAGE_ACCOUNTS_CONFIRMATION_TYPES,
  ORIGIN_NEMBRA,
} from './approvals';
export {
  buildEvmCaip19AssetId,
  formatAddressToAssetId,
  getChainIdOfAsset,
  isStakingContractAssetId,
  normalizeAssetId,
  STAKING_CONTRACT_ADDRESS_BY_CHAINID,
  safeNormalizeAssetId,
  setStakingContracts,
  toAssetId,
} from './assetIds';
export {
  cleanLabel,
  INVISIBLE_SIGNS,
  isDecimalAmount,
  isPositiveDecimal,
  isPrice,
  isSafeChainId,
  isTimeMs,
  isValidDecimals,
  MAX_SAFE_CHAIN_ID,
  MAX_UINT256,
  readAmount,
} from './bounds';
export {
  type CaipAccountId,
  type CaipAssetId,
  type CaipAssetType,
  type CaipChain,
  type CaipChainId,
  getHexEvmChainId,
  isCaipAccountId,
  isCaipAssetId,
  isCaipAssetType,
  isCaipChainId,
  isNonEvmChainId,
  KnownCaipNamespace,
  parseCaipAccountId,
  parseCaipAssetType,
  parseCaipChainId,
  toCaipAccountId,
  toCaipChainId,
  toEvmCaipChainId,
} from './caip';
export { formatChainIdToCaip, formatChainIdToDec, formatChainIdToHex, safeFormatChainIdToHex } from './chainIdForms';
export { isClearedRequest, requestClearedError } from './clearedRequests';
export { conversionUtil } from './conversionUtil';
export { CURRENCY_SYMBOLS } from './currencySymbols';
export { readDataUri } from './dataUri';
export { addCurrencySymbol, formatSubscriptNotation, localizeLargeNumber, weiToFiat } from './fiat';
export { getFigureLocale, setFigureLocale } from './figureLocale';
export { findSignInNames } from './findSignInNames';
export {
  isBtcMainnetAddress,
  isSolanaAddress,
  isStellarAddress,
  isTronAddress,
  toStellarAddress,
} from './foreignAddresses';
export { GWEI_DECIMALS, LEAST_GAS } from './gas';
export { type AllOf, gatherAreas } from './gatherAreas';
export { type Hex, isHex, isSameHex, toHex } from './hex';
export {
  formatPercent,
  formatTokenQuantity,
  formatWithThreshold,
  getCurrencyDigits,
  getDecimalMark,
  getIntlDateTimeFormatter,
  getIntlNumberFormatter,
  withDecimalMark,
} from './intl';
export { isIPFSUri, readIpfsPath } from './ipfs';
export { isEqualJson, type Json, tryParseJson } from './json';
export {
  errorCodes,
  isRevert,
  isUserRejection,
  JsonRpcError,
  type JsonRpcErrorOptions,
  providerErrors,
  rpcErrors,
} from './jsonRpcErrors';
export {
  getNativeAssetForChainId,
  getNativeTokenAddress,
  isNativeAddress,
  NATIVE_ASSETS,
  type NativeAsset,
  SPOT_PRICES_SUPPORT_INFO,
  ZERO_ADDRESS,
} from './nativeAssets';
export { type NetworkConfiguration, type RpcEndpoint, RpcEndpointType } from './networkConfiguration';
export {
  CHAIN_IDS,
  isTestNetwork,
  KNOWN_NETWORKS,
  type KnownNetwork,
  listNetworksOf,
  NETWORKS,
  type NetworkPicture,
} from './networks';
export { PERMIT2_ADDRESS } from './permit2';
export { entriesOf, isObject, isRecord, keysOf, withoutUndefined } from './records';
export {
  AddressSchema,
  AmountSchema,
  AssetIdSchema,
  CaipChainIdSchema,
  ChainNumberSchema,
  CountSchema,
  DecimalAmountSchema,
  DecimalsSchema,
  detail,
  FigureSchema,
  HexChainIdSchema,
  LabelSchema,
  PriceSchema,
  QuantitySchema,
  TimeMsSchema,
  usableEntries,
} from './schemas';
export {
  anyScopesMatch,
  assertIsBip44Account,
  type Bip44Account,
  hasChainIdSupport,
  hasNamespaceSupport,
  isBip44Account,
  scopeMatches,
} from './scopes';
export { type ShortenOptions, shortenString } from './shortenString';
export { toBatches } from './toBatches';
export { toError, toErrorMessage } from './toErrorMessage';
export { tryParseUrl } from './tryParseUrl';
