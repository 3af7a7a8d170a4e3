import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
} from '@nembra/controller-host';
import type { CaipAssetType, CaipChainId, InternalAccount, Json } from '@nembra/primitives';

export type AccountId = string;

export type AccountsControllerState = {
  internalAccounts: {
    accounts: Record<AccountId, InternalAccount>;
    /** An empty text when no account is selected. */
    selectedAccount: AccountId;
  };
  accountIdByAddress: Record<string, AccountId>;
};

export type AccountsControllerMethods = {
  getAccount(accountId: AccountId): InternalAccount | undefined;
  getAccounts(accountIds: AccountId[]): InternalAccount[];
  getAccountByAddress(address: string): InternalAccount | undefined;
  /** The selected account if it is an EVM account, otherwise the EVM account that was selected last. */
  getSelectedAccount(): InternalAccount;
  /**
   * The selected account of any kind. With a chain: the account on this chain that belongs to the selected one, else the
   * last selected account that serves the chain.
   */
  getSelectedMultichainAccount(chainId?: CaipChainId): InternalAccount | undefined;
  /** The EVM accounts. */
  listAccounts(): InternalAccount[];
  listMultichainAccounts(chainId?: CaipChainId): InternalAccount[];
  setSelectedAccount(accountId: AccountId): void;
  setAccountName(accountId: AccountId, name: string): void;
  updateAccounts(): Promise<void>;
};

export type AccountAssetListUpdate = {
  assets: Record<AccountId, { added: CaipAssetType[]; removed: CaipAssetType[] }>;
};
export type AccountBalancesUpdate = {
  balances: Record<AccountId, Record<CaipAssetType, { amount: string; unit: string }>>;
};
export type AccountTransactionsUpdate = { transactions: Record<AccountId, Json[]> };

export type AccountsControllerActions =
  | ControllerGetStateAction<'AccountsController', AccountsControllerState>
  | ActionsOf<'AccountsController', AccountsControllerMethods>;

export type AccountsControllerEvents =
  | ControllerStateChangeEvent<'AccountsController', AccountsControllerState>
  | EventsOf<
      'AccountsController',
      {
        selectedAccountChange: [account: InternalAccount];
        selectedEvmAccountChange: [account: InternalAccount];
        accountAdded: [account: InternalAccount];
        accountRemoved: [accountId: AccountId];
        accountsAdded: [accounts: InternalAccount[]];
        accountsRemoved: [accountIds: AccountId[]];
        accountAssetListUpdated: [update: AccountAssetListUpdate];
        accountBalancesUpdated: [update: AccountBalancesUpdate];
        accountTransactionsUpdated: [update: AccountTransactionsUpdate];
      }
    >;
