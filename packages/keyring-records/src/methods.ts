// Stored with accounts and spoken with Moxels: never change a value.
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

/** What a keyring Moxel answers. */
export const KeyringRpcMethod = {
  ListAccounts: 'keyring_listAccounts',
  GetAccount: 'keyring_getAccount',
  CreateAccount: 'keyring_createAccount',
  /** Takes one of the creation options and gives the accounts, those that exist already included. */
  CreateAccounts: 'keyring_createAccounts',
  FilterAccountChains: 'keyring_filterAccountChains',
  UpdateAccount: 'keyring_updateAccount',
  DeleteAccount: 'keyring_deleteAccount',
  ExportAccount: 'keyring_exportAccount',
  /** `{ id, assets }` gives balances by asset. */
  GetAccountBalances: 'keyring_getAccountBalances',
  /** `{ id }` gives the ids of the assets that the account holds. */
  ListAccountAssets: 'keyring_listAccountAssets',
  /** `{ id, pagination }` gives `{ data, next }`, the newest first. */
  ListAccountTransactions: 'keyring_listAccountTransactions',
  ResolveAccountAddress: 'keyring_resolveAccountAddress',
  SetSelectedAccounts: 'keyring_setSelectedAccounts',
  ListRequests: 'keyring_listRequests',
  GetRequest: 'keyring_getRequest',
  SubmitRequest: 'keyring_submitRequest',
  ApproveRequest: 'keyring_approveRequest',
  RejectRequest: 'keyring_rejectRequest',
} as const;

/** The states of a transaction on a chain other than Ethereum's. */
export const TransactionStatus = {
  Submitted: 'submitted',
  Unconfirmed: 'unconfirmed',
  Confirmed: 'confirmed',
  Failed: 'failed',
} as const;

/** What a transaction on such a chain does to the account. */
export const KeyringTransactionType = {
  Send: 'send',
  Receive: 'receive',
  Swap: 'swap',
  BridgeSend: 'bridge:send',
  BridgeReceive: 'bridge:receive',
  StakeDeposit: 'stake:deposit',
  StakeWithdraw: 'stake:withdraw',
  /** Lets the account hold a token, or no longer. */
  TokenApprove: 'token:approve',
  TokenDisapprove: 'token:disapprove',
  Unknown: 'unknown',
} as const;
