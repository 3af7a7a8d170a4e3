import type { AccountWalletStatus, WalletStatusChangeEvent } from '@nembra/account-tree-controller';
import type { AccountId, AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import type { ActionsOf, EventsOf, Messenger, TraceFunction } from '@nembra/controller-host';
import type { AccountCreationType, KeyringControllerActions, MnemonicBytes } from '@nembra/keyring-controller';
import type { NetworkControllerActions } from '@nembra/network-controller';
import type { Bip44Account, InternalAccount } from '@nembra/primitives';
import type { MultichainAccountGroup } from './MultichainAccountGroup';
import type { MultichainAccountWallet } from './MultichainAccountWallet';

/** Returns the addresses that have been used on any EVM network. */
export type FindActiveAddresses = (addresses: string[]) => Promise<string[]>;

export type GroupIndexRange = { from: number; to: number };

/** Asks a provider for its accounts at every index of the range, including existing ones. */
export type CreateAccountsRequest = {
  type: typeof AccountCreationType.Bip44DeriveIndexRange;
  entropySource: string;
  range: GroupIndexRange;
};

/** Derives and manages the accounts of one family of chains. */
export type AccountProvider = {
  getName(): string;
  /** Called once with the ids of the provider's existing accounts. */
  init(accountIds: AccountId[]): void;
  isAccountCompatible(account: InternalAccount): boolean;
  createAccounts(request: CreateAccountsRequest): Promise<Bip44Account[]>;
  /** The last index at which the phrase was used on these chains; undefined when it was never used. */
  findLastUsedGroupIndex(entropySource: string): Promise<number | undefined>;
  /** Like `findLastUsedGroupIndex`, for the chains whose search runs in the background. */
  findLastUsedElsewhere?(entropySource: string): Promise<number | undefined>;
  /** Resolves when the provider can work, which may be much later; rejects when it cannot. */
  ensureReady(): Promise<void>;
  resyncAccounts(accounts: Bip44Account[]): Promise<void>;
  getAccounts(): Bip44Account[];
  deleteAccount(accountId: AccountId): Promise<void>;
  forgetAccount(accountId: AccountId): void;
};

export type AccountProviderConfig = {
  maxConcurrency: number;
  createAccounts: { timeoutMs: number };
  /** The search is on unless `enabled` is false. */
  discovery: { enabled?: boolean; timeoutMs: number; maxAttempts: number; backOffMs: number };
  resyncAccounts: { autoRemoveExtraMoxelAccounts: boolean };
};

/** The accounts of a group, by provider name. */
export type GroupState = Record<string, AccountId[]>;

export type CreateGroupsOptions = {
  /** By default only the first provider's accounts are awaited, and the others are added later. */
  waitForAllProvidersToFinishCreatingAccounts?: boolean;
};

export type CreateWalletRequest =
  | {
      type: 'import';
      mnemonic: MnemonicBytes;
      /** Allows a phrase whose first account was already imported as a private key, which is refused otherwise. */
      mayCoverImportedKeys?: boolean;
    }
  | { type: 'create'; password: string }
  | { type: 'restore'; password: string; mnemonic: MnemonicBytes };

export type MultichainAccountServiceMethods = {
  init(): Promise<void>;
  resyncAccounts(): Promise<void>;
  createMultichainAccountWallet(request: CreateWalletRequest): Promise<MultichainAccountWallet>;
  removeMultichainAccountWallet(entropySource: string): Promise<void>;
  getMultichainAccountWallet(wallet: { entropySource: string }): MultichainAccountWallet;
  getMultichainAccountGroup(group: { entropySource: string; groupIndex: number }): MultichainAccountGroup;
  createNextMultichainAccountGroup(wallet: { entropySource: string }): Promise<MultichainAccountGroup>;
  createMultichainAccountGroup(group: { entropySource: string; groupIndex: number }): Promise<MultichainAccountGroup>;
  createMultichainAccountGroups(range: {
    entropySource: string;
    fromGroupIndex?: number;
    toGroupIndex: number;
  }): Promise<MultichainAccountGroup[]>;
  setBasicFunctionality(isEnabled: boolean): Promise<void>;
  alignWallet(entropySource: string): Promise<void>;
  alignWallets(): Promise<void>;
};

export type MultichainAccountServiceActions = ActionsOf<'MultichainAccountService', MultichainAccountServiceMethods>;

export type MultichainAccountServiceEvents =
  | WalletStatusChangeEvent
  | EventsOf<
      'MultichainAccountService',
      {
        multichainAccountGroupCreated: [group: MultichainAccountGroup];
        multichainAccountGroupUpdated: [group: MultichainAccountGroup];
      }
    >;

type AllowedActions =
  | Extract<
      AccountsControllerActions | KeyringControllerActions | NetworkControllerActions,
      {
        type:
          | 'AccountsController:listMultichainAccounts'
          | 'AccountsController:getAccountByAddress'
          | 'AccountsController:getAccount'
          | 'AccountsController:getAccounts'
          | 'KeyringController:getState'
          | 'KeyringController:withKeyring'
          | 'KeyringController:withKeyringV2'
          | 'KeyringController:addNewKeyring'
          | 'KeyringController:getKeyringsByType'
          | 'KeyringController:createNewVaultAndKeychain'
          | 'KeyringController:createNewVaultAndRestore'
          | 'NetworkController:getNetworkClientById'
          | 'NetworkController:findNetworkClientIdByChainId';
      }
    >
  | ActionsOf<'MoxelAccountService', { ensureReady(moxelId: string): Promise<void> }>;

export type MultichainAccountServiceMessenger = Messenger<
  'MultichainAccountService',
  MultichainAccountServiceActions | AllowedActions,
  MultichainAccountServiceEvents | Extract<AccountsControllerEvents, { type: 'AccountsController:accountRemoved' }>
>;

/** Shared by all wallets of the service. */
export type WalletTools = {
  providers: AccountProvider[];
  messenger: MultichainAccountServiceMessenger;
  trace: TraceFunction;
};

export type { AccountWalletStatus };
