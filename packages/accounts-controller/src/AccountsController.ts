import { BaseController, type EventsOf, type Messenger, type StateMetadata } from '@nembra/controller-host';
import {
  type Keyring,
  type KeyringControllerActions,
  type KeyringControllerEvents,
  type KeyringControllerState,
  type KeyringEntry,
  KeyringV1Adapter,
} from '@nembra/keyring-controller';
import {
  anyScopesMatch,
  type CaipChainId,
  type InternalAccount,
  isCaipChainId,
  isEvmAccountType,
  type KeyringAccount,
  parseCaipChainId,
} from '@nembra/primitives';
import {
  createMoxelAccount,
  createNormalAccount,
  EMPTY_ACCOUNT,
  findAccountByAddress,
  isListedAccount,
  toAddressKey,
  withoutCoveredAccounts,
} from './accountRecords';
import { isNormalKeyringType } from './keyringTypes';
import type {
  AccountAssetListUpdate,
  AccountBalancesUpdate,
  AccountId,
  AccountsControllerActions,
  AccountsControllerEvents,
  AccountsControllerMethods,
  AccountsControllerState,
  AccountTransactionsUpdate,
} from './types';

type AllowedActions = Extract<
  KeyringControllerActions,
  { type: 'KeyringController:getState' | 'KeyringController:getKeyringsByType' }
>;

type AllowedEvents =
  | Extract<KeyringControllerEvents, { type: 'KeyringController:stateChange' }>
  | EventsOf<
      'MoxelAccountService',
      {
        accountAssetListUpdated: [update: AccountAssetListUpdate];
        accountBalancesUpdated: [update: AccountBalancesUpdate];
        accountTransactionsUpdated: [update: AccountTransactionsUpdate];
      }
    >
  /** A network client id for an EVM network, the chain id for any other. */
  | EventsOf<'MultichainNetworkController', { networkDidChange: [networkClientIdOrChainId: string] }>;

export type AccountsControllerMessenger = Messenger<
  'AccountsController',
  AccountsControllerActions | AllowedActions,
  AccountsControllerEvents | AllowedEvents
>;

const metadata: StateMetadata<AccountsControllerState> = {
  internalAccounts: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  accountIdByAddress: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export function getDefaultAccountsControllerState(): AccountsControllerState {
  return { internalAccounts: { accounts: {}, selectedAccount: '' }, accountIdByAddress: {} };
}

/**
 * Keeps a record of every account of every keyring, and the selected account. It follows the keyrings while they are
 * unlocked, and keeps its records while they are locked.
 */
export class AccountsController
  extends BaseController<'AccountsController', AccountsControllerState, AccountsControllerMessenger>
  implements AccountsControllerMethods
{
  constructor({
    messenger,
    state,
  }: {
    messenger: AccountsControllerMessenger;
    state?: Partial<AccountsControllerState>;
  }) {
    super({
      name: 'AccountsController',
      metadata,
      messenger,
      state: {
        ...getDefaultAccountsControllerState(),
        ...state,
        internalAccounts: readAccounts(state?.internalAccounts),
      },
    });
    messenger.registerMethodActionHandlers(this, [
      'getAccount',
      'getAccounts',
      'getAccountByAddress',
      'getSelectedAccount',
      'getSelectedMultichainAccount',
      'listAccounts',
      'listMultichainAccounts',
      'setSelectedAccount',
      'setAccountName',
      'updateAccounts',
    ]);
    messenger.subscribe('KeyringController:stateChange', (keyringState) => this.#followKeyrings(keyringState));
    messenger.subscribe('MultichainNetworkController:networkDidChange', (network) => this.#followNetwork(network));
    messenger.subscribe('MoxelAccountService:accountAssetListUpdated', (update) =>
      messenger.publish('AccountsController:accountAssetListUpdated', update),
    );
    messenger.subscribe('MoxelAccountService:accountBalancesUpdated', (update) =>
      messenger.publish('AccountsController:accountBalancesUpdated', update),
    );
    messenger.subscribe('MoxelAccountService:accountTransactionsUpdated', (update) =>
      messenger.publish('AccountsController:accountTransactionsUpdated', update),
    );
  }

  getAccount(accountId: AccountId): InternalAccount | undefined {
    return this.state.internalAccounts.accounts[accountId];
  }

  getAccounts(accountIds: AccountId[]): InternalAccount[] {
    return accountIds.flatMap((accountId) => this.getAccount(accountId) ?? []);
  }

  getAccountByAddress(address: string): InternalAccount | undefined {
    return findAccountByAddress(this.state, address);
  }

  /** The selected account if it is an EVM one, else the EVM account last selected; `EMPTY_ACCOUNT` without any. */
  getSelectedAccount(): InternalAccount {
    const selected = this.getSelectedMultichainAccount();
    return selected && isEvmAccountType(selected.type)
      ? selected
      : (findLastSelected(this.listAccounts()) ?? EMPTY_ACCOUNT);
  }

  getSelectedMultichainAccount(chainId?: CaipChainId): InternalAccount | undefined {
    const selected = this.getAccount(this.state.internalAccounts.selectedAccount);
    if (chainId === undefined) return selected;
    const accounts = this.listMultichainAccounts(chainId);
    // Users select an account for all chains at once, but only its EVM account is marked as selected.
    return accounts.find((account) => isAtSameIndex(account, selected)) ?? findLastSelected(accounts);
  }

  listAccounts(): InternalAccount[] {
    return this.listMultichainAccounts().filter(({ type }) => isEvmAccountType(type));
  }

  listMultichainAccounts(chainId?: CaipChainId): InternalAccount[] {
    const accounts = Object.values(this.state.internalAccounts.accounts).filter(isListedAccount);
    if (chainId === undefined) return accounts;
    parseCaipChainId(chainId);
    return accounts.filter(({ scopes }) => anyScopesMatch(scopes, chainId));
  }

  setSelectedAccount(accountId: AccountId): void {
    this.#requireAccount(accountId);
    this.#updateAndRepairSelection({ change: (internalAccounts) => select(internalAccounts, accountId) });
  }

  setAccountName(accountId: AccountId, name: string): void {
    this.#requireAccount(accountId);
    this.update(({ internalAccounts }) => {
      Object.assign(internalAccounts.accounts[accountId]!.metadata, { name, nameLastUpdatedAt: Date.now() });
    });
  }

  async updateAccounts(): Promise<void> {
    this.#followKeyrings(this.messenger.call('KeyringController:getState'));
  }

  #requireAccount(accountId: AccountId): void {
    if (!this.getAccount(accountId)) throw new Error('Account not found');
  }

  #followKeyrings({ isUnlocked, keyrings, vault }: KeyringControllerState): void {
    // A locked wallet lists no keyrings but keeps its accounts. A deleted wallet has no vault, and loses them.
    if (!isUnlocked && vault) return;

    const { accounts: known } = this.state.internalAccounts;
    const records = withoutCoveredAccounts(
      keyrings.flatMap((keyring) => keyring.accounts.flatMap((address) => this.#createRecord(address, keyring) ?? [])),
    );
    const listedIds = new Set(records.map(({ id }) => id));
    const added = records.filter(({ id }) => !known[id]);
    const changed = records.filter((record) => JSON.stringify(record) !== JSON.stringify(known[record.id]));
    const removed = Object.values(known).filter(({ id }) => !listedIds.has(id));
    const moved = changed.filter((record) => known[record.id] && !hasSameHome(record, known[record.id]!));
    if (changed.length === 0 && removed.length === 0) return;

    this.#updateAndRepairSelection({
      change: ({ accounts }, accountIdByAddress) => {
        for (const { id, address } of removed) {
          delete accounts[id];
          delete accountIdByAddress[toAddressKey(address)];
        }
        for (const record of changed) {
          accounts[record.id] = record;
          accountIdByAddress[toAddressKey(record.address)] = record.id;
        }
      },
      announce: () => {
        // Publish an account that changed its keyring as removed first, then as added: listeners group accounts by
        // keyring.
        this.#announce([], moved);
        this.#announce([...moved, ...added].filter(isListedAccount), removed.filter(isListedAccount));
      },
    });
  }

  #announce(added: InternalAccount[], removed: InternalAccount[]): void {
    const removedIds = removed.map(({ id }) => id);
    for (const account of added) this.messenger.publish('AccountsController:accountAdded', account);
    if (added.length > 0) this.messenger.publish('AccountsController:accountsAdded', added);
    for (const accountId of removedIds) this.messenger.publish('AccountsController:accountRemoved', accountId);
    if (removedIds.length > 0) this.messenger.publish('AccountsController:accountsRemoved', removedIds);
  }

  #createRecord(address: string, keyring: KeyringEntry): InternalAccount | undefined {
    const previous = this.getAccountByAddress(address);
    if (isNormalKeyringType(keyring.type)) return createNormalAccount({ address, keyring, previous });

    for (const holder of this.messenger.call('KeyringController:getKeyringsByType', keyring.type)) {
      const moxelKeyring = unwrapMoxelKeyring(holder);
      const account = moxelKeyring?.lookupByAddress(address);
      if (!account) continue;
      return createMoxelAccount({
        account,
        keyringType: keyring.type,
        moxelId: moxelKeyring!.moxelId,
        previous: this.getAccount(account.id),
      });
    }
    return undefined;
  }

  /** Changes the accounts, selects another if the selected one is gone, and publishes a new selection at the end. */
  #updateAndRepairSelection({
    change,
    announce,
  }: {
    change: (internalAccounts: InternalAccounts, accountIdByAddress: Record<string, AccountId>) => void;
    announce?: () => void;
  }): void {
    const previous = this.getSelectedMultichainAccount();
    this.update(({ internalAccounts, accountIdByAddress }) => {
      change(internalAccounts, accountIdByAddress);
      if (internalAccounts.accounts[internalAccounts.selectedAccount]) return;
      const replacement = findLastSelected(Object.values(internalAccounts.accounts).filter(isListedAccount));
      if (replacement) select(internalAccounts, replacement.id);
      else internalAccounts.selectedAccount = '';
    });
    announce?.();

    const selected = this.getSelectedMultichainAccount();
    // An account that changed its keyring has left its group. Listeners have selected another account of the group
    // meanwhile, so publish it again.
    if (!selected || (selected.id === previous?.id && hasSameHome(selected, previous))) return;
    if (isEvmAccountType(selected.type)) {
      this.messenger.publish('AccountsController:selectedEvmAccountChange', selected);
    }
    this.messenger.publish('AccountsController:selectedAccountChange', selected);
  }

  // Publishes no event: the listeners have already followed the network change.
  #followNetwork(networkClientIdOrChainId: string): void {
    const target = isCaipChainId(networkClientIdOrChainId)
      ? this.getSelectedMultichainAccount(networkClientIdOrChainId)
      : this.getSelectedAccount();
    if (!target?.id || target.id === this.state.internalAccounts.selectedAccount) return;
    this.update(({ internalAccounts }) => select(internalAccounts, target.id));
  }
}

type InternalAccounts = AccountsControllerState['internalAccounts'];

/** Reads the stored accounts. Incomplete records are left out: the next unlock lists all accounts again. */
function readAccounts(stored: Partial<InternalAccounts> | null | undefined): InternalAccounts {
  const accounts = Object.entries(stored?.accounts ?? {}).filter(([, account]) => account !== null);
  return { accounts: Object.fromEntries(accounts), selectedAccount: stored?.selectedAccount ?? '' };
}

type MoxelKeyring = { moxelId: string; lookupByAddress(address: string): KeyringAccount | undefined };

/**
 * Whether both records belong to the same kind of keyring and not to different phrases. Older records name no phrase.
 */
function hasSameHome(left: InternalAccount, right: InternalAccount): boolean {
  const sources = new Set([left, right].flatMap(({ options }) => options.entropySource ?? []));
  return left.metadata.keyring.type === right.metadata.keyring.type && sources.size < 2;
}

/** Whether both accounts are derived from the same phrase at the same index, for different chains. */
function isAtSameIndex({ options: { entropy } }: InternalAccount, other: InternalAccount | undefined): boolean {
  const otherEntropy = other?.options.entropy;
  return entropy !== undefined && entropy.id === otherEntropy?.id && entropy.groupIndex === otherEntropy.groupIndex;
}

function select(internalAccounts: InternalAccounts, accountId: AccountId): undefined {
  internalAccounts.accounts[accountId]!.metadata.lastSelected = Date.now();
  internalAccounts.selectedAccount = accountId;
}

/** The account last selected. If none ever was, an EVM account, which most features need. */
function findLastSelected(accounts: InternalAccount[]): InternalAccount | undefined {
  const rank = ({ metadata, type }: InternalAccount) => metadata.lastSelected + (isEvmAccountType(type) ? 0.5 : 0);
  return accounts.reduce<InternalAccount | undefined>(
    (best, account) => (best && rank(best) >= rank(account) ? best : account),
    undefined,
  );
}

function unwrapMoxelKeyring(keyring: Keyring): MoxelKeyring | undefined {
  const inner: unknown = keyring instanceof KeyringV1Adapter ? keyring.unwrap() : keyring;
  return typeof (inner as MoxelKeyring).lookupByAddress === 'function' ? (inner as MoxelKeyring) : undefined;
}
