import type { AccountId, AccountsControllerActions, AccountsControllerEvents } from '@nembra/accounts-controller';
import {
  type ActionsOf,
  BaseController,
  createProjectLogger,
  type Messenger,
  type StateMetadata,
  type TraceFunction,
  traceFallback,
} from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import {
  AnyAccountType,
  BtcAccountType,
  type CaipChainId,
  EthAccountType,
  hasChainIdSupport,
  type InternalAccount,
  isEvmAccountType,
  type KeyringAccountType,
  parseCaipChainId,
  SolAccountType,
  TrxAccountType,
  XlmAccountType,
} from '@nembra/primitives';
import type { AuthenticationControllerActions, UserStorageControllerActions } from '@nembra/profile-sync-controller';
import { applySyncedMetadata, type SyncedMetadata } from './backup-and-sync/applySyncedMetadata';
import { BackupAndSyncService } from './backup-and-sync/BackupAndSyncService';
import { type BackupAndSyncConfig, createBackupAndSyncContext } from './backup-and-sync/createBackupAndSyncContext';
import { getWalletIdFromAccountGroup } from './ids';
import { getDefaultAccountGroupName, getPlace, isAccountGroupNameUniqueFromWallet, makeNameUnique } from './names';
import { type BaseRule, EntropyRule, KeyringRule, MoxelRule } from './rules';
import {
  type AccountContext,
  type AccountGroupId,
  type AccountGroupObject,
  type AccountSelector,
  type AccountTreeControllerActions,
  type AccountTreeControllerEvents,
  type AccountTreeControllerMethods,
  type AccountTreeControllerState,
  type AccountWalletId,
  type AccountWalletObject,
  type AccountWalletStatus,
  AccountWalletType,
  type UpdatableField,
  type WalletStatusChangeEvent,
} from './types';

const log = createProjectLogger('account-tree-controller');

type AllowedActions =
  | ActionsOf<
      'MultichainAccountService',
      { createMultichainAccountGroups(range: { entropySource: string; toGroupIndex: number }): Promise<unknown> }
    >
  | Extract<
      | AccountsControllerActions
      | AuthenticationControllerActions
      | KeyringControllerActions
      | UserStorageControllerActions,
      {
        type:
          | 'AuthenticationController:getSessionProfile'
          | 'UserStorageController:getState'
          | 'UserStorageController:performGetStorage'
          | 'UserStorageController:performGetStorageAllFeatureEntries'
          | 'UserStorageController:performSetStorage'
          | 'UserStorageController:performBatchSetStorage'
          | 'AccountsController:listMultichainAccounts'
          | 'AccountsController:getAccount'
          | 'AccountsController:getSelectedMultichainAccount'
          | 'AccountsController:setSelectedAccount'
          | 'KeyringController:getState';
      }
    >;

type AllowedEvents =
  | Extract<
      AccountsControllerEvents,
      {
        type:
          | 'AccountsController:accountsAdded'
          | 'AccountsController:accountsRemoved'
          | 'AccountsController:selectedAccountChange';
      }
    >
  | WalletStatusChangeEvent;

export type AccountTreeControllerMessenger = Messenger<
  'AccountTreeController',
  AccountTreeControllerActions | AllowedActions,
  AccountTreeControllerEvents | AllowedEvents
>;

export type AccountTreeControllerConfig = {
  /** These decide the initial flags of a new group, from any of its accounts. */
  isPinnedAccount?: (accountId: AccountId) => boolean;
  isHiddenAccount?: (accountId: AccountId) => boolean;
  trace?: TraceFunction;
  backupAndSync?: BackupAndSyncConfig;
};

const metadata: StateMetadata<AccountTreeControllerState> = {
  accountTree: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  selectedAccountGroup: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  accountGroupsMetadata: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  accountWalletsMetadata: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  isAccountTreeSyncingInProgress: {
    persist: false,
    includeInStateLogs: false,
    includeInDebugSnapshot: true,
    usedInUi: true,
  },
};

export function getDefaultAccountTreeControllerState(): AccountTreeControllerState {
  return {
    accountTree: { wallets: {} },
    selectedAccountGroup: '',
    accountGroupsMetadata: {},
    accountWalletsMetadata: {},
    isAccountTreeSyncingInProgress: false,
  };
}

/**
 * Reads the stored tree. An incomplete one is ignored: `init` builds it again from the accounts, and names are stored
 * separately.
 */
function readTree(stored: AccountTreeControllerState['accountTree'] | undefined) {
  const wallets = Object.values(stored?.wallets ?? { missing: null });
  return stored && wallets.every((wallet) => wallet?.groups && Object.values(wallet.groups).every(Boolean))
    ? stored
    : getDefaultAccountTreeControllerState().accountTree;
}

const MAX_SORT_ORDER = 9999;

/** The order of the accounts inside a group. */
const ACCOUNT_TYPE_TO_SORT_ORDER: Record<KeyringAccountType, number> = {
  [EthAccountType.Eoa]: 0,
  [EthAccountType.Erc4337]: 1,
  [SolAccountType.DataAccount]: 2,
  [BtcAccountType.P2pkh]: 3,
  [BtcAccountType.P2sh]: 4,
  [BtcAccountType.P2wpkh]: 5,
  [BtcAccountType.P2tr]: 6,
  [TrxAccountType.Eoa]: 7,
  [XlmAccountType.Account]: 8,
  [AnyAccountType.Account]: MAX_SORT_ORDER,
};

type Wallets = AccountTreeControllerState['accountTree']['wallets'];

/**
 * Arranges accounts as the screens show them: a wallet has groups, and a group, which the screens call an account,
 * has one account for each chain. Owns the names, the flags and the selected group.
 */
export class AccountTreeController
  extends BaseController<'AccountTreeController', AccountTreeControllerState, AccountTreeControllerMessenger>
  implements AccountTreeControllerMethods
{
  readonly #config: AccountTreeControllerConfig;
  readonly #rules: { entropy: EntropyRule; moxel: MoxelRule; keyring: KeyringRule };
  readonly #accountContexts = new Map<AccountId, AccountContext>();
  readonly #groupIdToWalletId = new Map<AccountGroupId, AccountWalletId>();
  readonly #backupAndSync: BackupAndSyncService;
  #isInitialized = false;

  constructor({
    messenger,
    state,
    config = {},
  }: {
    messenger: AccountTreeControllerMessenger;
    state?: Partial<AccountTreeControllerState>;
    config?: AccountTreeControllerConfig;
  }) {
    super({
      name: 'AccountTreeController',
      metadata,
      messenger,
      state: { ...getDefaultAccountTreeControllerState(), ...state, accountTree: readTree(state?.accountTree) },
    });
    this.#config = config;
    this.#rules = {
      entropy: new EntropyRule(messenger),
      moxel: new MoxelRule(messenger),
      keyring: new KeyringRule(messenger),
    };
    this.#initTreeContext();
    const { trace = traceFallback, backupAndSync = {} } = config;
    this.#backupAndSync = new BackupAndSyncService({
      context: createBackupAndSyncContext({ backupAndSync, controller: this, messenger }),
      trace,
      onPass: (isInProgress) =>
        this.update((state) => {
          state.isAccountTreeSyncingInProgress = isInProgress;
        }),
    });
    messenger.registerMethodActionHandlers(this, [
      'init',
      'clearState',
      'getSelectedAccountGroup',
      'setSelectedAccountGroup',
      'getAccountGroupObject',
      'getAccountWalletObjects',
      'getAccountContext',
      'getAccountsFromSelectedAccountGroup',
      'getAccountFromSelectedAccountGroup',
      'setAccountGroupName',
      'setAccountGroupNames',
      'setAccountWalletName',
      'setAccountGroupPinned',
      'setAccountGroupHidden',
      'syncWithUserStorage',
    ]);
    messenger.subscribe('AccountsController:accountsAdded', (accounts) => this.#addAccounts(accounts));
    messenger.subscribe('AccountsController:accountsRemoved', (accountIds) => this.#removeAccounts(accountIds));
    messenger.subscribe('AccountsController:selectedAccountChange', ({ id }) => this.#followSelectedAccount(id));
    messenger.subscribe('MultichainAccountService:walletStatusChange', (walletId, status) =>
      this.#setWalletStatus(walletId, status),
    );
  }

  /** Builds the tree from the accounts. Only the first call does anything. */
  init(): void {
    if (this.#isInitialized) return;
    log('Initializing...');
    this.#accountContexts.clear();
    this.#groupIdToWalletId.clear();
    const previousGroupId = this.state.selectedAccountGroup;

    const wallets: Wallets = {};
    const accounts = [...this.messenger.call('AccountsController:listMultichainAccounts')];
    accounts.sort((left, right) => left.metadata.importTime - right.metadata.importTime);
    for (const account of accounts) this.#insert(wallets, account);
    for (const wallet of Object.values(wallets)) sortGroups(wallet);
    for (const { id, type, metadata } of Object.values(wallets)) {
      // Another wallet may have been removed since, and a different default name would then be that of a neighbour.
      if (type === AccountWalletType.Entropy) metadata.name = this.state.accountTree.wallets[id]?.metadata.name ?? '';
    }

    this.update((state) => {
      state.accountTree.wallets = wallets;
      for (const wallet of Object.values(state.accountTree.wallets)) {
        this.#applyAccountWalletMetadata(state, wallet);
        for (const [index, group] of Object.values(wallet.groups).entries()) {
          this.#applyAccountGroupMetadata(state, wallet, group, {
            allowComputedName: true,
            nextNaturalNameIndex: index + 1,
          });
        }
      }
      if (!previousGroupId || !this.#groupIdToWalletId.has(previousGroupId)) {
        state.selectedAccountGroup = this.#getInitialAccountGroupId(state.accountTree.wallets);
      }
    });
    const groupId = this.state.selectedAccountGroup;
    log(`Selected (initial) group is: [${groupId}]`);
    this.#isInitialized = true;
    this.messenger.publish('AccountTreeController:selectedAccountGroupChange', groupId, previousGroupId);
    this.#alignSelectedAccount();
    log('Initialized!');
  }

  /** Clears the tree, names and flags, so that the next `init` builds the tree again. */
  clearState(): void {
    this.#backupAndSync.stop();
    this.#isInitialized = false;
    this.#accountContexts.clear();
    this.#groupIdToWalletId.clear();
    this.update(() => getDefaultAccountTreeControllerState());
  }

  getSelectedAccountGroup(): AccountGroupId | '' {
    return this.state.selectedAccountGroup;
  }

  setSelectedAccountGroup(groupId: AccountGroupId): void {
    this.#selectGroup(groupId, { tellAccountsController: true });
  }

  getAccountGroupObject(groupId: AccountGroupId | ''): AccountGroupObject | undefined {
    if (!groupId) return undefined;
    const walletId = this.#groupIdToWalletId.get(groupId);
    return walletId === undefined ? undefined : this.state.accountTree.wallets[walletId]?.groups[groupId];
  }

  getAccountWalletObjects(): AccountWalletObject[] {
    return Object.values(this.state.accountTree.wallets);
  }

  getAccountContext(accountId: AccountId): AccountContext | undefined {
    return this.#accountContexts.get(accountId);
  }

  getAccountsFromSelectedAccountGroup(selector?: AccountSelector): InternalAccount[] {
    const group = this.getAccountGroupObject(this.state.selectedAccountGroup);
    const accounts = group ? this.#getAccountsOf(group) : [];
    const chainIds = selector?.scopes;
    return chainIds ? accounts.filter(({ scopes }) => hasChainIdSupport(scopes, chainIds)) : accounts;
  }

  /** The selected group's account on a chain; without a chain, the group's main account. */
  getAccountFromSelectedAccountGroup(chainId?: CaipChainId): InternalAccount | undefined {
    const group = this.getAccountGroupObject(this.state.selectedAccountGroup);
    if (!group) return undefined;
    if (chainId === undefined) return this.#getRepresentativeAccount(group);
    parseCaipChainId(chainId);
    return this.getAccountsFromSelectedAccountGroup({ scopes: [chainId] })[0];
  }

  /**
   * Renames a group. Throws if another group of the wallet has the name, unless `autoHandleConflict` allows to make
   * it unique.
   */
  setAccountGroupName(groupId: AccountGroupId, name: string, autoHandleConflict = false): void {
    const { walletId } = this.#requireGroup(groupId);
    const wallet = this.state.accountTree.wallets[walletId]!;
    if (!autoHandleConflict && !isAccountGroupNameUniqueFromWallet(wallet, groupId, name)) {
      throw new Error('Account group name already exists');
    }
    const newName = autoHandleConflict ? makeNameUnique(wallet, groupId, name) : name;
    log(`[${groupId}] Set new name to: "${newName}" (auto handle conflict: ${autoHandleConflict})`);
    this.#setGroupField(groupId, 'name', newName);
  }

  /**
   * Renames several groups of a wallet at once, so that two can swap their names. If a name is taken by another
   * group, it gets a number.
   */
  setAccountGroupNames(walletId: AccountWalletId, names: Record<AccountGroupId, string>): void {
    const groups = Object.entries(names).map(([groupId, value]) => {
      const previous = this.state.accountGroupsMetadata[groupId as AccountGroupId]?.name;
      return [groupId as AccountGroupId, { name: { value, lastUpdatedAt: getTimeAfter(previous) } }] as const;
    });
    this.applySyncedMetadata(walletId, { wallet: {}, groups: new Map(groups) });
    this.#enqueueSync(walletId);
  }

  setAccountWalletName(walletId: AccountWalletId, name: string): void {
    if (!this.state.accountTree.wallets[walletId]) throw new Error('Account wallet not found in tree');
    this.update((state) => {
      const previous = state.accountWalletsMetadata[walletId]?.name;
      state.accountWalletsMetadata[walletId] = { name: { value: name, lastUpdatedAt: getTimeAfter(previous) } };
      state.accountTree.wallets[walletId]!.metadata.name = name;
    });
    this.#enqueueSync(walletId);
  }

  setAccountGroupPinned(groupId: AccountGroupId, pinned: boolean): void {
    this.#setGroupField(groupId, 'pinned', pinned);
  }

  setAccountGroupHidden(groupId: AccountGroupId, hidden: boolean): void {
    this.#setGroupField(groupId, 'hidden', hidden);
  }

  /** Syncs names, flags and groups of every recovery phrase with the user storage. */
  syncWithUserStorage(): Promise<void> {
    return this.#backupAndSync.syncAll();
  }

  /** Waits for the first sync, for a limited time and whether or not it succeeds. */
  syncWithUserStorageAtLeastOnce(): Promise<void> {
    return this.#backupAndSync.syncAtLeastOnce();
  }

  applySyncedMetadata(walletId: AccountWalletId, metadata: SyncedMetadata): AccountGroupId[] {
    let renamed: AccountGroupId[] = [];
    this.update((state) => {
      renamed = applySyncedMetadata(state, walletId, metadata);
    });
    const changed = [...metadata.groups].filter(([, fields]) => Object.keys(fields).length > 0);
    this.#announceGroups('accountGroupUpdated', new Set([...changed.map(([groupId]) => groupId), ...renamed]));
    return renamed;
  }

  override destroy(): void {
    this.#backupAndSync.stop();
    super.destroy();
  }

  #setGroupField<Field extends 'name' | 'pinned' | 'hidden'>(
    groupId: AccountGroupId,
    field: Field,
    value: AccountGroupObject['metadata'][Field],
  ): void {
    const { walletId } = this.#requireGroup(groupId);
    this.update((state) => {
      state.accountGroupsMetadata[groupId] = {
        ...state.accountGroupsMetadata[groupId],
        [field]: { value, lastUpdatedAt: getTimeAfter(state.accountGroupsMetadata[groupId]?.[field]) },
      };
      state.accountTree.wallets[walletId]!.groups[groupId]!.metadata[field] = value;
    });
    this.#announceGroups('accountGroupUpdated', [groupId]);
    this.#enqueueSync(walletId);
  }

  #enqueueSync(walletId: AccountWalletId): void {
    if (this.state.accountTree.wallets[walletId]?.type === AccountWalletType.Entropy) {
      this.#backupAndSync.enqueue(walletId);
    }
  }

  #requireGroup(groupId: AccountGroupId): { walletId: AccountWalletId } {
    const walletId = this.#groupIdToWalletId.get(groupId);
    if (walletId === undefined) throw new Error('Account group not found in tree');
    return { walletId };
  }

  #initTreeContext(): void {
    for (const wallet of Object.values(this.state.accountTree.wallets)) {
      for (const group of Object.values(wallet.groups)) {
        this.#groupIdToWalletId.set(group.id, wallet.id);
        for (const accountId of group.accounts) {
          const account = this.messenger.call('AccountsController:getAccount', accountId);
          this.#accountContexts.set(accountId, {
            walletId: wallet.id,
            groupId: group.id,
            sortOrder: getSortOrder(account?.type),
          });
        }
      }
    }
  }

  #insert(wallets: Wallets, account: InternalAccount): { context: AccountContext; created: boolean } {
    const place =
      this.#rules.entropy.match(account) ?? this.#rules.moxel.match(account) ?? this.#rules.keyring.match(account);
    const walletId = place.wallet.id;
    const groupId = place.group.id;
    const context = { walletId, groupId, sortOrder: getSortOrder(account.type) };
    this.#accountContexts.set(account.id, context);

    if (!wallets[walletId]) log(`[${walletId}] Added as new wallet`);
    wallets[walletId] ??= {
      ...place.wallet,
      status: 'ready',
      groups: {},
      metadata: { name: '', ...place.wallet.metadata },
    };
    const { groups } = wallets[walletId];
    const created = !groups[groupId];
    if (created) {
      log(`[${walletId}] Add new group: [${groupId}]`);
      this.#groupIdToWalletId.set(groupId, walletId);
    }
    groups[groupId] ??= {
      ...place.group,
      accounts: [],
      metadata: { name: '', pinned: false, hidden: false, lastSelected: 0, ...place.group.metadata },
    };
    groups[groupId].accounts.push(account.id);
    groups[groupId].accounts.sort((left, right) => this.#getSortOrderOf(left) - this.#getSortOrderOf(right));
    log(`[${groupId}] Add new account: { id: ${account.id} }`);
    return { context, created };
  }

  #getSortOrderOf(accountId: AccountId): number {
    return this.#accountContexts.get(accountId)?.sortOrder ?? MAX_SORT_ORDER;
  }

  #getRuleForWallet({ type }: Pick<AccountWalletObject, 'type'>): BaseRule {
    if (type === AccountWalletType.Entropy) return this.#rules.entropy;
    return type === AccountWalletType.Moxel ? this.#rules.moxel : this.#rules.keyring;
  }

  #applyAccountWalletMetadata(
    { accountWalletsMetadata, accountTree }: Pick<AccountTreeControllerState, 'accountWalletsMetadata' | 'accountTree'>,
    wallet: AccountWalletObject,
  ): void {
    const stored = accountWalletsMetadata[wallet.id]?.name;
    if (stored) wallet.metadata.name = stored.value;
    if (stored || wallet.metadata.name) return;
    const taken = Object.values(accountTree.wallets).map(({ metadata }) => metadata.name);
    wallet.metadata.name = this.#getRuleForWallet(wallet).getDefaultAccountWalletName(wallet, taken);
    log(`[${wallet.id}] Set default name to: "${wallet.metadata.name}"`);
  }

  // Default names and flags get the time 0, so that any choice of the user replaces them in a sync.
  #applyAccountGroupMetadata(
    { accountGroupsMetadata }: Pick<AccountTreeControllerState, 'accountGroupsMetadata'>,
    wallet: AccountWalletObject,
    group: AccountGroupObject,
    { allowComputedName = false, nextNaturalNameIndex }: { allowComputedName?: boolean; nextNaturalNameIndex?: number },
  ): void {
    accountGroupsMetadata[group.id] ??= {};
    const stored = accountGroupsMetadata[group.id]!;
    const { isPinnedAccount = () => false, isHiddenAccount = () => false } = this.#config;

    if (!stored.name && !group.metadata.name) {
      const rule = this.#getRuleForWallet(wallet);
      const computedName = allowComputedName ? rule.getComputedAccountGroupName(group) : '';
      const value = computedName
        ? makeNameUnique(wallet, group.id, computedName)
        : getDefaultAccountGroupName({
            wallet,
            group,
            groupsMetadata: accountGroupsMetadata,
            prefix: rule.getDefaultAccountGroupPrefix(wallet),
            naturalIndex: nextNaturalNameIndex,
          });
      stored.name = { value, lastUpdatedAt: 0 };
      log(`[${group.id}] Set default name to: "${value}"`);
    }
    stored.pinned ??= { value: group.accounts.some(isPinnedAccount), lastUpdatedAt: 0 };
    stored.hidden ??= { value: group.accounts.some(isHiddenAccount), lastUpdatedAt: 0 };
    if (!(stored.lastSelected! >= 0)) stored.lastSelected = 0;

    Object.assign(group.metadata, {
      ...(stored.name && { name: stored.name.value }),
      pinned: stored.pinned.value,
      hidden: stored.hidden.value,
      lastSelected: stored.lastSelected,
    });
  }

  #addAccounts(accounts: InternalAccount[]): void {
    if (!this.#isInitialized) return;
    const newAccounts = accounts.filter(({ id }) => !this.#accountContexts.has(id));
    if (newAccounts.length === 0) return;

    const created = new Set<AccountGroupId>();
    const updated = new Set<AccountGroupId>();
    this.update((state) => {
      const { wallets } = state.accountTree;
      for (const account of newAccounts) {
        const { context, created: isNewGroup } = this.#insert(wallets, account);
        if (isNewGroup) created.add(context.groupId);
        else if (!created.has(context.groupId)) updated.add(context.groupId);
        const wallet = wallets[context.walletId]!;
        this.#applyAccountWalletMetadata(state, wallet);
        // Name the groups one by one: naming all at the end would start with the number of the last group.
        this.#applyAccountGroupMetadata(state, wallet, wallet.groups[context.groupId]!, {});
      }
      for (const walletId of walletsOf(created)) sortGroups(wallets[walletId]!);
    });
    this.messenger.publish('AccountTreeController:accountTreeChange', this.state.accountTree);
    this.#announceGroups('accountGroupCreated', created);
    this.#announceGroups('accountGroupUpdated', updated);
    for (const walletId of walletsOf(created)) this.#enqueueSync(walletId);
  }

  #removeAccounts(accountIds: AccountId[]): void {
    if (!this.#isInitialized) return;
    const knownIds = accountIds.filter((accountId) => this.#accountContexts.has(accountId));
    if (knownIds.length === 0) return;

    const previousGroupId = this.state.selectedAccountGroup;
    const updated = new Set<AccountGroupId>();
    const removed: AccountGroupObject[] = [];
    this.update((state) => {
      for (const accountId of knownIds) {
        const { walletId, groupId } = this.#accountContexts.get(accountId)!;
        const { groups } = state.accountTree.wallets[walletId]!;
        const group = groups[groupId]!;
        group.accounts = group.accounts.filter((id) => id !== accountId);
        updated.add(groupId);
        if (group.accounts.length > 0) continue;

        updated.delete(groupId);
        removed.push(this.getAccountGroupObject(groupId)!);
        delete groups[groupId];
        delete state.accountGroupsMetadata[groupId];
        if (Object.keys(groups).length === 0) {
          delete state.accountTree.wallets[walletId];
          delete state.accountWalletsMetadata[walletId];
        }
        if (groupId === state.selectedAccountGroup) {
          state.selectedAccountGroup = this.#getDefaultAccountGroupId(state.accountTree.wallets);
        }
      }
    });
    for (const accountId of knownIds) this.#accountContexts.delete(accountId);
    for (const { id } of removed) this.#groupIdToWalletId.delete(id);

    this.messenger.publish('AccountTreeController:accountTreeChange', this.state.accountTree);
    this.#announceGroups('accountGroupUpdated', updated);
    for (const group of removed) this.messenger.publish('AccountTreeController:accountGroupRemoved', group);
    const groupId = this.state.selectedAccountGroup;
    if (groupId !== previousGroupId) {
      this.messenger.publish('AccountTreeController:selectedAccountGroupChange', groupId, previousGroupId);
    }
  }

  #announceGroups(event: 'accountGroupCreated' | 'accountGroupUpdated', groupIds: Iterable<AccountGroupId>): void {
    for (const groupId of groupIds) {
      const group = this.getAccountGroupObject(groupId);
      if (group) this.messenger.publish(`AccountTreeController:${event}`, group);
    }
  }

  #selectGroup(groupId: AccountGroupId, { tellAccountsController }: { tellAccountsController: boolean }): void {
    const previousGroupId = this.state.selectedAccountGroup;
    if (groupId === previousGroupId) return;
    const group = this.getAccountGroupObject(groupId);
    const account = group && this.#getRepresentativeAccount(group);
    if (!account) throw new Error('No accounts found in group');

    const lastSelected = Date.now();
    this.update((state) => {
      state.selectedAccountGroup = groupId;
      state.accountGroupsMetadata[groupId] = { ...state.accountGroupsMetadata[groupId], lastSelected };
      const walletId = this.#groupIdToWalletId.get(groupId)!;
      state.accountTree.wallets[walletId]!.groups[groupId]!.metadata.lastSelected = lastSelected;
    });
    log(`Selected group is now: [${groupId}]`);
    this.messenger.publish('AccountTreeController:selectedAccountGroupChange', groupId, previousGroupId);
    if (!tellAccountsController) return;
    this.messenger.call('AccountsController:setSelectedAccount', account.id);
    log(`Selected account is now: ${account.id}`);
  }

  // Don't report this selection back to the accounts controller, or the two would call each other endlessly.
  #followSelectedAccount(accountId: AccountId): void {
    const groupId = this.#isInitialized ? this.#accountContexts.get(accountId)?.groupId : undefined;
    if (groupId) this.#selectGroup(groupId, { tellAccountsController: false });
  }

  // The selected group and the selected account are stored separately. Align them, so that the shown account is the
  // one that signs.
  #alignSelectedAccount(): void {
    const group = this.getAccountGroupObject(this.state.selectedAccountGroup);
    const selectedAccount = this.messenger.call('AccountsController:getSelectedMultichainAccount');
    if (!group || (selectedAccount && group.accounts.includes(selectedAccount.id))) return;
    const account = this.#getRepresentativeAccount(group);
    if (account) this.messenger.call('AccountsController:setSelectedAccount', account.id);
  }

  #setWalletStatus(walletId: AccountWalletId, status: AccountWalletStatus): void {
    if (!this.state.accountTree.wallets[walletId]) return;
    this.update(({ accountTree }) => {
      accountTree.wallets[walletId]!.status = status;
    });
  }

  #getAccountsOf({ accounts }: AccountGroupObject): InternalAccount[] {
    return accounts.flatMap((accountId) => this.messenger.call('AccountsController:getAccount', accountId) ?? []);
  }

  #getRepresentativeAccount(group: AccountGroupObject): InternalAccount | undefined {
    const accounts = this.#getAccountsOf(group);
    return accounts.find(({ type }) => isEvmAccountType(type)) ?? accounts[0];
  }

  #getInitialAccountGroupId(wallets: Wallets): AccountGroupId | '' {
    const selectedAccount = this.messenger.call('AccountsController:getSelectedMultichainAccount');
    const context = selectedAccount && this.#accountContexts.get(selectedAccount.id);
    return context?.groupId ?? this.#getDefaultAccountGroupId(wallets);
  }

  /** The group last selected. Among equal ones, the first with an EVM account. */
  #getDefaultAccountGroupId(wallets: Wallets): AccountGroupId | '' {
    let best: { id: AccountGroupId | ''; lastSelected: number; holdsEvm: boolean } = {
      id: '',
      lastSelected: -1,
      holdsEvm: false,
    };
    for (const group of Object.values(wallets).flatMap(({ groups }) => Object.values(groups))) {
      if (group.accounts.length === 0) continue;
      const { lastSelected } = group.metadata;
      const holdsEvm = this.#getAccountsOf(group).some(({ type }) => isEvmAccountType(type));
      const isBetter =
        lastSelected > best.lastSelected || (lastSelected === best.lastSelected && holdsEvm && !best.holdsEvm);
      if (isBetter) best = { id: group.id, lastSelected, holdsEvm };
    }
    return best.id;
  }
}

function walletsOf(groupIds: Iterable<AccountGroupId>): Set<AccountWalletId> {
  return new Set([...groupIds].map(getWalletIdFromAccountGroup));
}

/** Orders the groups along their phrase: the search on another chain can find a later account first. */
function sortGroups(wallet: AccountWalletObject): void {
  const groups = Object.entries(wallet.groups).sort(([, left], [, right]) => getPlace(left) - getPlace(right));
  wallet.groups = Object.fromEntries(groups);
}

/**
 * The present time, but always later than `previous`: if the clock was set back, the newest choice must not look
 * older.
 */
function getTimeAfter(previous: UpdatableField<unknown> | undefined): number {
  return Math.max(Date.now(), (previous?.lastUpdatedAt ?? 0) + 1);
}

function getSortOrder(type: KeyringAccountType | undefined): number {
  return type === undefined ? MAX_SORT_ORDER : (ACCOUNT_TYPE_TO_SORT_ORDER[type] ?? MAX_SORT_ORDER);
}
