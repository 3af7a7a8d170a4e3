// These values are stored with accounts and used by Moxels: never change one.
export const SolMethod = {
  SendAndConfirmTransaction: 'sendAndConfirmTransaction',
  SignAndSendTransaction: 'signAndSendTransaction',
  SignTransaction: 'signTransaction',
  SignMessage: 'signMessage',
  SignIn: 'signIn',
} as const;

export const TrxMethod = {
  SignMessage: 'signMessage',
  SignTransaction: 'signTransaction',
  SignMessageV2: 'signMessageV2',
  VerifyMessageV2: 'verifyMessageV2',
} as const;

export const XlmMethod = {
  SignMessage: 'signMessage',
  SignTransaction: 'signTransaction',
  SignAuthEntry: 'signAuthEntry',
} as const;

/** The methods of a keyring Moxel. */
export const KeyringRpcMethod = {
  ListAccounts: 'keyring_listAccounts',
  GetAccount: 'keyring_getAccount',
  CreateAccount: 'keyring_createAccount',
  /** Accepts one of the creation options and returns the accounts, including existing ones. */
  CreateAccounts: 'keyring_createAccounts',
  FilterAccountChains: 'keyring_filterAccountChains',
  UpdateAccount: 'keyring_updateAccount',
  DeleteAccount: 'keyring_deleteAccount',
  ExportAccount: 'keyring_exportAccount',
  /** `{ id, assets }` returns balances by asset. */
  GetAccountBalances: 'keyring_getAccountBalances',
  /** `{ id }` returns the ids of the assets that the account holds. */
  ListAccountAssets: 'keyring_listAccountAssets',
  /** `{ id, pagination }` returns `{ data, next }`, newest first. */
  ListAccountTransactions: 'keyring_listAccountTransactions',
  ResolveAccountAddress: 'keyring_resolveAccountAddress',
  SetSelectedAccounts: 'keyring_setSelectedAccounts',
  ListRequests: 'keyring_listRequests',
  GetRequest: 'keyring_getRequest',
  SubmitRequest: 'keyring_submitRequest',
  ApproveRequest: 'keyring_approveRequest',
  RejectRequest: 'keyring_rejectRequest',
} as const;

/** The status of a transaction on a non-EVM chain. */
export const TransactionStatus = {
  Submitted: 'submitted',
  Unconfirmed: 'unconfirmed',
  Confirmed: 'confirmed',
  Failed: 'failed',
} as const;

/** What a transaction on a non-EVM chain does for the account. */
export const KeyringTransactionType = {
  Send: 'send',
  Receive: 'receive',
  Swap: 'swap',
  BridgeSend: 'bridge:send',
  BridgeReceive: 'bridge:receive',
  StakeDeposit: 'stake:deposit',
  StakeWithdraw: 'stake:withdraw',
  StakeClaim: 'stake:claim',
  StakeVote: 'stake:vote',
  /** Allows the account to hold a token, or ends that. */
  TokenApprove: 'token:approve',
  TokenDisapprove: 'token:disapprove',
  Unknown: 'unknown',
} as const;
