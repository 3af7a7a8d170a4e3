import type { AreaRoutes } from './AreaRoutes';

const names = {
  MULTICHAIN_ACCOUNTS: {
    ACCOUNT_DETAILS: 'MultichainAccountsAccountDetails',
    ACCOUNT_GROUP_DETAILS: 'MultichainAccountsAccountGroupDetails',
    ACCOUNT_SELECTOR: 'MultichainAccountsAccountSelector',
    ADDRESS_LIST: 'MultichainAccountsAddressList',
    DELETE_ACCOUNT: 'MultichainAccountsDeleteAccount',
    DELETE_WALLET: 'MultichainAccountsDeleteWallet',
    EDIT_ACCOUNT_NAME: 'MultichainAccountsEditAccountName',
    INTRO: 'MultichainAccountsIntro',
    PRIVATE_KEY_LIST: 'MultichainAccountsPrivateKeyList',
    SHARE_ADDRESS_QR: 'MultichainAccountsShareAddressQr',
    WALLET_DETAILS: 'MultichainAccountsWalletDetails',
  },
  MULTI_SRP: {
    IMPORT: 'MultiSrpImport',
  },
} as const;

const literals = [
  'ImportPrivateKey',
  'ImportPrivateKeySuccess',
  'ImportPrivateKeyView',
  'SmartAccountDetails',
] as const;

type Params = {
  [names.MULTICHAIN_ACCOUNTS.ACCOUNT_DETAILS]: { accountId: string; groupId: string };
  [names.MULTICHAIN_ACCOUNTS.ACCOUNT_GROUP_DETAILS]: { groupId: string };
  [names.MULTICHAIN_ACCOUNTS.DELETE_ACCOUNT]: { accountId: string };
  [names.MULTICHAIN_ACCOUNTS.DELETE_WALLET]: { walletId: string };
  [names.MULTICHAIN_ACCOUNTS.EDIT_ACCOUNT_NAME]: { groupId: string };
  [names.MULTICHAIN_ACCOUNTS.PRIVATE_KEY_LIST]: { groupId: string };
  [names.MULTICHAIN_ACCOUNTS.WALLET_DETAILS]: { walletId: string };
  SmartAccountDetails: { address: string };
};

export const accountsRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
