import type { AccountId } from '@nembra/accounts-controller';
import type {
  ActionsOf,
  ControllerGetStateAction,
  ControllerStateChangeEvent,
  EventsOf,
} from '@nembra/controller-host';
import type { CaipChainId, InternalAccount } from '@nembra/primitives';

/** Everything before the first "/" of a group id. */
export type AccountWalletId = string;
export type AccountGroupId = `${AccountWalletId}/${string}`;

// Stored with the tree: never change a value.
export const AccountWalletType = { Entropy: 'entropy', Moxel: 'moxel', Keyring: 'keyring' } as const;
export type AccountWalletType = (typeof AccountWalletType)[keyof typeof AccountWalletType];

export const AccountGroupType = { MultichainAccount: 'multichain-account', SingleAccount: 'single-account' } as const;
export type AccountGroupType = (typeof AccountGroupType)[keyof typeof AccountGroupType];

export type AccountWalletStatus =
  'uninitialized' | 'ready' | 'in-progress:create-accounts' | 'in-progress:alignment' | 'in-progress:discovery';

export type AccountGroupObject = {
  id: AccountGroupId;
  type: AccountGroupType;
  /** Never empty, in the order in which they are shown. */
  accounts: AccountId[];
  metadata: {
    name: string;
    pinned: boolean;
    hidden: boolean;
    /** In milliseconds; 0 for never. */
    lastSelected: number;
    entropy?: { groupIndex: number };
  };
};

export type AccountWalletObject = {
  id: AccountWalletId;
  type: AccountWalletType;
  status: AccountWalletStatus;
  groups: Record<AccountGroupId, AccountGroupObject>;
  metadata: {
    name: string;
    /** The recovery phrase of an entropy wallet. */
    entropy?: { id: string };
    moxel?: { id: string; name?: string };
    keyring?: { type: string };
  };
};

/** A value with the time at which the user chose it; 0 for a default, so that any choice replaces it. */
export type UpdatableField<Value> = { value: Value; lastUpdatedAt: number };

export type AccountGroupMetadata = {
  name?: UpdatableField<string>;
  pinned?: UpdatableField<boolean>;
  hidden?: UpdatableField<boolean>;
  lastSelected?: number;
};
export type AccountWalletMetadata = { name?: UpdatableField<string> };

export type AccountTreeControllerState = {
  accountTree: { wallets: Record<AccountWalletId, AccountWalletObject> };
  /** Empty for none. */
  selectedAccountGroup: AccountGroupId | '';
  accountGroupsMetadata: Record<AccountGroupId, AccountGroupMetadata>;
  accountWalletsMetadata: Record<AccountWalletId, AccountWalletMetadata>;
  isAccountTreeSyncingInProgress: boolean;
};

export type AccountContext = { walletId: AccountWalletId; groupId: AccountGroupId; sortOrder: number };

/** Keeps the accounts that serve one of the chains. */
export type AccountSelector = { scopes?: CaipChainId[] };

export type AccountTreeControllerMethods = {
  init(): void;
  clearState(): void;
  getSelectedAccountGroup(): AccountGroupId | '';
  setSelectedAccountGroup(groupId: AccountGroupId): void;
  getAccountGroupObject(groupId: AccountGroupId): AccountGroupObject | undefined;
  getAccountWalletObjects(): AccountWalletObject[];
  getAccountContext(accountId: AccountId): AccountContext | undefined;
  getAccountsFromSelectedAccountGroup(selector?: AccountSelector): InternalAccount[];
  getAccountFromSelectedAccountGroup(chainId?: CaipChainId): InternalAccount | undefined;
  setAccountGroupName(groupId: AccountGroupId, name: string, autoHandleConflict?: boolean): void;
  setAccountGroupNames(walletId: AccountWalletId, names: Record<AccountGroupId, string>): void;
  setAccountWalletName(walletId: AccountWalletId, name: string): void;
  setAccountGroupPinned(groupId: AccountGroupId, pinned: boolean): void;
  setAccountGroupHidden(groupId: AccountGroupId, hidden: boolean): void;
  syncWithUserStorage(): Promise<void>;
};

/** Published when a wallet starts and finishes changing its accounts. */
export type WalletStatusChangeEvent = EventsOf<
  'MultichainAccountService',
  { walletStatusChange: [walletId: AccountWalletId, status: AccountWalletStatus] }
>;

export type AccountTreeControllerActions =
  | ControllerGetStateAction<'AccountTreeController', AccountTreeControllerState>
  | ActionsOf<'AccountTreeController', AccountTreeControllerMethods>;

export type AccountTreeControllerEvents =
  | ControllerStateChangeEvent<'AccountTreeController', AccountTreeControllerState>
  | EventsOf<
      'AccountTreeController',
      {
        accountTreeChange: [accountTree: AccountTreeControllerState['accountTree']];
        selectedAccountGroupChange: [groupId: AccountGroupId | '', previousGroupId: AccountGroupId | ''];
        accountGroupCreated: [group: AccountGroupObject];
        accountGroupUpdated: [group: AccountGroupObject];
        accountGroupRemoved: [group: AccountGroupObject];
      }
    >;
