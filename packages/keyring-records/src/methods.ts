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
  CreateAccounts: 'keyring_createAccounts',
  FilterAccountChains: 'keyring_filterAccountChains',
  UpdateAccount: 'keyring_updateAccount',
  DeleteAccount: 'keyring_deleteAccount',
  ExportAccount: 'keyring_exportAccount',
  GetAccountBalances: 'keyring_getAccountBalances',
  ListAccountAssets: 'keyring_listAccountAssets',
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
