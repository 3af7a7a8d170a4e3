/** The schemas of accounts, assets and requests that the wallet exchanges with account Moxels. */

export {
  KeyringAccountDataStruct,
  KeyringAccountStruct,
  KeyringAccountTypeStruct,
  KeyringAccountV1Struct,
  SolAddressStruct,
  SolDataAccountStruct,
  TrxAddressStruct,
  TrxEoaAccountStruct,
  XlmAccountStruct,
  XlmAddressStruct,
} from './accounts';
export { assertStruct, parseStruct, StructError } from './assertStruct';
export {
  AssetStruct,
  BalanceStruct,
  FungibleAssetAmountStruct,
  FungibleAssetStruct,
  NonFungibleAssetStruct,
} from './assets';
export { KeyringCapabilitiesStruct } from './capabilities';
export {
  CreateAccountOptionsStruct,
  DerivationPathStruct,
  DiscoveredAccountStruct,
  DiscoveredAccountType,
  ExportAccountPrivateKeyOptionsStruct,
  ExportPrivateKeyFormatStruct,
  ImportPrivateKeyFormatStruct,
  PrivateKeyEncodingStruct,
  PrivateKeyExportedAccountStruct,
} from './creation';
export {
  AccountAssetListUpdatedEventStruct,
  AccountBalancesUpdatedEventStruct,
  AccountCreatedEventStruct,
  AccountDeletedEventStruct,
  AccountTransactionsUpdatedEventStruct,
  AccountUpdatedEventStruct,
  KeyringEvent,
  RequestApprovedEventStruct,
  RequestRejectedEventStruct,
} from './events';
export {
  KeyringRpcMethod,
  KeyringTransactionType,
  SolMethod,
  TransactionStatus,
  TrxMethod,
  XlmMethod,
} from './methods';
export {
  KeyringRequestStruct,
  KeyringResponseStruct,
  NembraOptionsStruct,
  OriginMetadataStruct,
  PaginationStruct,
  ResolvedAccountAddressStruct,
} from './requests';
export {
  type KeyringTransaction,
  KeyringTransactionPageStruct,
  KeyringTransactionStruct,
  readKeyringTransactions,
} from './transactions';
export {
  EthAddressStruct,
  EthBaseTransactionStruct,
  EthBaseUserOperationStruct,
  EthBytesStruct,
  EthUint256Struct,
  EthUserOperationPatchStruct,
  EthUserOperationStruct,
} from './userOperations';
export { CaipAssetTypeStruct, UuidStruct } from './values';
export {
  type AmountInput,
  type ConfirmSendAnswer,
  type ConfirmSendParams,
  type InputAnswer,
  type InputFault,
  InputFaultCode,
  type MemoKind,
  type WalletMoxelAnswers,
  WalletMoxelMethod,
} from './walletMoxels';
