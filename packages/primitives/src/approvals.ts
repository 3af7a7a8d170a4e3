import type { Json } from './json';

export const ApprovalType = {
  Transaction: 'transaction',
  TransactionBatch: 'transaction_batch',
  PersonalSign: 'personal_sign',
  EthSignTypedData: 'eth_signTypedData',
  EthGetEncryptionPublicKey: 'eth_getEncryptionPublicKey',
  EthDecrypt: 'eth_decrypt',
  WatchAsset: 'wallet_watchAsset',
  AddEthereumChain: 'wallet_addEthereumChain',
  SwitchEthereumChain: 'wallet_switchEthereumChain',
  RequestPermissions: 'wallet_requestPermissions',
  ConnectAccounts: 'connect_accounts',
  ResultSuccess: 'result_success',
  ResultError: 'result_error',
  SmartTransactionStatus: 'smart_transaction_status',
  MoxelDialogAlert: 'moxel_dialog:alert',
  MoxelDialogConfirmation: 'moxel_dialog:confirmation',
  MoxelDialogDefault: 'moxel_dialog',
  MoxelConnect: 'wallet_connectMoxel',
  MoxelInstall: 'wallet_installMoxel',
  MoxelUpdate: 'wallet_updateMoxel',
  MoxelInstallResult: 'wallet_installMoxelResult',
  ShowNameMoxelAccount: 'moxel_manage_accounts:show_name_moxel_account',
} as const;
export type ApprovalType = (typeof ApprovalType)[keyof typeof ApprovalType];

/** The approval types under the names that screens use. */
export const ApprovalTypes = {
  TRANSACTION: ApprovalType.Transaction,
  PERSONAL_SIGN: ApprovalType.PersonalSign,
  ETH_SIGN_TYPED_DATA: ApprovalType.EthSignTypedData,
  WATCH_ASSET: ApprovalType.WatchAsset,
  CONNECT_ACCOUNTS: ApprovalType.ConnectAccounts,
  ADD_ETHEREUM_CHAIN: ApprovalType.AddEthereumChain,
  SWITCH_ETHEREUM_CHAIN: ApprovalType.SwitchEthereumChain,
  RESULT_SUCCESS: ApprovalType.ResultSuccess,
  RESULT_ERROR: ApprovalType.ResultError,
  SMART_TRANSACTION_STATUS: ApprovalType.SmartTransactionStatus,
} as const;

export const DIALOG_APPROVAL_TYPES = {
  alert: ApprovalType.MoxelDialogAlert,
  confirmation: ApprovalType.MoxelDialogConfirmation,
  default: ApprovalType.MoxelDialogDefault,
} as const;

export const MOXEL_MANAGE_ACCOUNTS_CONFIRMATION_TYPES = {
  showNameMoxelAccount: ApprovalType.ShowNameMoxelAccount,
} as const;

/** A request that waits for the user's answer. */
export type ApprovalRequest<RequestData = Record<string, Json> | null> = {
  id: string;
  /** The requester: a dapp's origin, a Moxel's id or the wallet's own origin. */
  origin: string;
  type: string;
  requestData: RequestData;
  /** Data that the requester may change while its request is open. */
  requestState?: Record<string, Json> | null;
  /** The requester reports a result after the approval. */
  expectsResult?: boolean;
};

/** The origin of the wallet's own requests. */
export const ORIGIN_NEMBRA = 'nembra';
