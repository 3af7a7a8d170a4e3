import type { AccountTransactionsUpdate } from '@nembra/accounts-controller';
import { BaseController } from '@nembra/controller-host';
import { type KeyringTransaction, readKeyringTransactions, TransactionStatus } from '@nembra/keyring-records';
import { KeyringInternalMoxelClient } from '@nembra/moxel-keyring';
import type { CaipChainId } from '@nembra/primitives';
import type {
  MultichainTransactionsControllerMessenger,
  MultichainTransactionsControllerMethods,
  MultichainTransactionsControllerState,
} from './types';

const PAGE_SIZE = 10;
const OLDER_PAGE_SIZE = 25;
/** For one account on one chain. Older transactions are fetched again when the user looks for them. */
const MOST_KEPT = 200;

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata = { nonEvmTransactions: kept, knownHistories: kept };

export const getDefaultMultichainTransactionsControllerState = (): MultichainTransactionsControllerState => ({
  nonEvmTransactions: {},
  knownHistories: {},
});

/** Keeps the recent transactions of non-EVM accounts. */
export class MultichainTransactionsController
  extends BaseController<
    'MultichainTransactionsController',
    MultichainTransactionsControllerState,
    MultichainTransactionsControllerMessenger
  >
  implements MultichainTransactionsControllerMethods
{
  constructor({
    messenger,
    state,
  }: {
    messenger: MultichainTransactionsControllerMessenger;
    state?: Partial<MultichainTransactionsControllerState>;
  }) {
    super({
      name: 'MultichainTransactionsController',
      metadata,
      messenger,
      state: { ...getDefaultMultichainTransactionsControllerState(), ...state },
    });
    messenger.registerMethodActionHandlers(this, ['updateTransactionsForAccount', 'loadOlderTransactions']);
    messenger.subscribe('AccountsController:accountAdded', ({ id }) => this.updateTransactionsForAccount(id));
    messenger.subscribe('AccountsController:accountRemoved', (accountId) => this.#forgetAccount(accountId));
    messenger.subscribe('AccountsController:accountTransactionsUpdated', (event) =>
      this.#handleOnAccountTransactionsUpdated(event),
    );
  }

  async updateTransactionsForAccount(accountId: string): Promise<void> {
    if (!this.messenger.call('KeyringController:getState').isUnlocked) return;
    const moxelId = this.#findMoxelId(accountId);
    if (!moxelId) return;
    const pendingBefore = this.#listPending(accountId);
    try {
      const client = new KeyringInternalMoxelClient({ messenger: this.messenger, moxelId });
      const { data, next } = await client.listAccountTransactions(accountId, { limit: PAGE_SIZE });
      // The account may have been removed meanwhile, and its history must not stay.
      if (!this.#findMoxelId(accountId)) return;
      this.#merge({ [accountId]: data }, next);
      this.#noteNewestPage(accountId, data, next);
      // Unconfirmed transactions come first. If they fill the whole page, there may be more of them on the next one.
      const isAllPendingThere = data.length < PAGE_SIZE || data.some((transaction) => !isPending(transaction));
      if (isAllPendingThere) this.#dropPending(accountId, pendingBefore, data);
    } catch {
      // If the chain does not answer, the known transactions stay.
    }
  }

  async loadOlderTransactions(accountId: string): Promise<void> {
    const { next } = this.state.knownHistories[accountId] ?? {};
    const moxelId = this.#findMoxelId(accountId);
    if (!next || !moxelId) return;
    const client = new KeyringInternalMoxelClient({ messenger: this.messenger, moxelId });
    const page = await client.listAccountTransactions(accountId, { limit: OLDER_PAGE_SIZE, next });
    const known = this.state.knownHistories[accountId];
    // The account may have been removed meanwhile, or a refresh may have found a newer gap, which is filled first.
    if (known?.next !== next) return;
    const settled = new Set(this.#list(accountId).flatMap((one) => (isPending(one) ? [] : one.id)));
    this.#merge({ [accountId]: page.data.filter(({ id }) => !settled.has(id)) }, page.next);
    this.update(({ knownHistories }) => {
      knownHistories[accountId] = {
        ...known,
        since: Math.min(known.since, findEnd(page.data) ?? known.since),
        // A Moxel that repeats its answer would be asked for ever.
        next: page.next === next ? null : page.next,
      };
    });
  }

  /** Call this when the wallet is erased. */
  clearState(): void {
    this.update(getDefaultMultichainTransactionsControllerState);
  }

  #handleOnAccountTransactionsUpdated({ transactions }: AccountTransactionsUpdate): void {
    if (!transactions) return;
    const told = Object.fromEntries(
      Object.entries(transactions)
        .filter(([accountId]) => this.#findMoxelId(accountId))
        .map(([accountId, list]) => [accountId, readKeyringTransactions(list)]),
    );
    this.#merge(told, null);
    for (const [accountId, list] of Object.entries(told)) {
      // The Moxel reports only the newest transactions, so those between them and the known ones may be missing.
      const isJoined = list.some(({ id }) => id === this.state.knownHistories[accountId]?.newest);
      if (list.length >= PAGE_SIZE && !isJoined) void this.updateTransactionsForAccount(accountId);
    }
    for (const transaction of Object.values(told).flat()) this.#publishTransactionUpdateEvent(transaction);
  }

  #merge(told: Record<string, KeyringTransaction[]>, next: string | null): void {
    const lastUpdated = Date.now();
    this.update(({ nonEvmTransactions }) => {
      for (const [accountId, transactions] of Object.entries(told)) {
        for (const [chainId, news] of groupByChain(transactions)) {
          nonEvmTransactions[accountId] ??= {};
          const known = nonEvmTransactions[accountId][chainId]?.transactions ?? [];
          nonEvmTransactions[accountId][chainId] = { transactions: mergeById(known, news), next, lastUpdated };
        }
      }
    });
  }

  /** If the newest page does not reach the known transactions, those in between are missing. */
  #noteNewestPage(accountId: string, page: KeyringTransaction[], next: string | null): void {
    const settled = page.filter((transaction) => !isPending(transaction));
    const newest = settled[0]?.id;
    const onlyThis = { newest, since: findEnd(settled) ?? Math.floor(Date.now() / 1000), next };
    this.update(({ knownHistories, nonEvmTransactions }) => {
      const known = knownHistories[accountId];
      const isJoined = known && next !== null && settled.some(({ id }) => id === known.newest);
      const history = isJoined ? { ...known, newest } : onlyThis;
      knownHistories[accountId] = history;
      for (const entry of Object.values(nonEvmTransactions[accountId] ?? {})) {
        const { transactions } = entry;
        const newestCut = transactions[MOST_KEPT];
        if (!newestCut || timeOf(newestCut) === 0) continue;
        entry.transactions = transactions.filter((one, place) => place < MOST_KEPT || timeOf(one) === 0);
        if (timeOf(newestCut) >= history.since) knownHistories[accountId] = onlyThis;
      }
    });
  }

  #list(accountId: string): KeyringTransaction[] {
    return Object.values(this.state.nonEvmTransactions[accountId] ?? {}).flatMap(({ transactions }) => transactions);
  }

  #listPending(accountId: string): string[] {
    return this.#list(accountId).flatMap((one) => (isPending(one) ? one.id : []));
  }

  /**
   * Removes pending transactions that are no longer reported: they were replaced or lost. They are not marked as
   * failed, because a lagging node may not know them yet. Then they come back with a later page.
   */
  #dropPending(accountId: string, pendingBefore: string[], told: KeyringTransaction[]): void {
    const gone = pendingBefore.filter((id) => !told.some((transaction) => transaction.id === id));
    if (gone.length === 0) return;
    this.update(({ nonEvmTransactions }) => {
      for (const entry of Object.values(nonEvmTransactions[accountId] ?? {})) {
        entry.transactions = entry.transactions.filter((one) => !(isPending(one) && gone.includes(one.id)));
      }
    });
  }

  #publishTransactionUpdateEvent(transaction: KeyringTransaction): void {
    if (transaction.status === TransactionStatus.Confirmed) {
      this.messenger.publish('MultichainTransactionsController:transactionConfirmed', transaction);
    } else if (transaction.status === TransactionStatus.Submitted) {
      this.messenger.publish('MultichainTransactionsController:transactionSubmitted', transaction);
    }
  }

  #findMoxelId(accountId: string): string | undefined {
    const accounts = this.messenger.call('AccountsController:listMultichainAccounts');
    return accounts.find(({ id }) => id === accountId)?.metadata.moxel?.id;
  }

  #forgetAccount(accountId: string): void {
    this.update(({ knownHistories, nonEvmTransactions }) => {
      delete nonEvmTransactions[accountId];
      delete knownHistories[accountId];
    });
  }
}

const isPending = ({ status }: KeyringTransaction): boolean =>
  status === TransactionStatus.Submitted || status === TransactionStatus.Unconfirmed;

const timeOf = ({ timestamp }: KeyringTransaction): number => timestamp ?? 0;

/** The time of a page's last transaction, which a chain's clock may have put before another one. */
const findEnd = (page: KeyringTransaction[]): number | undefined =>
  page.findLast(({ timestamp }) => timestamp)?.timestamp ?? undefined;

function groupByChain(transactions: KeyringTransaction[]): Map<CaipChainId, KeyringTransaction[]> {
  const groups = new Map<CaipChainId, KeyringTransaction[]>();
  for (const transaction of transactions) {
    groups.set(transaction.chain, [...(groups.get(transaction.chain) ?? []), transaction]);
  }
  return groups;
}

/** Newest first; transactions without a block come last. */
function mergeById(known: KeyringTransaction[], news: KeyringTransaction[]): KeyringTransaction[] {
  const byId = new Map(known.map((transaction) => [transaction.id, transaction]));
  for (const transaction of news) {
    // An older page may arrive after the report that the payment is settled, which would not be repeated.
    const { status } = byId.get(transaction.id) ?? transaction;
    if (transaction.status !== TransactionStatus.Submitted || status === TransactionStatus.Submitted)
      byId.set(transaction.id, transaction);
  }
  return [...byId.values()].sort((left, right) => timeOf(right) - timeOf(left));
}
