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
/** For one account on one chain. Older transactions can be found in a block explorer. */
const MOST_KEPT = 200;

const metadata = {
  nonEvmTransactions: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export const getDefaultMultichainTransactionsControllerState = (): MultichainTransactionsControllerState => ({
  nonEvmTransactions: {},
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
    messenger.registerMethodActionHandlers(this, ['updateTransactionsForAccount']);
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
      // Unconfirmed transactions come first. If they fill the whole page, there may be more of them on the next one.
      const isAllPendingThere = data.length < PAGE_SIZE || data.some((transaction) => !isPending(transaction));
      if (isAllPendingThere) this.#dropPending(accountId, pendingBefore, data);
    } catch {
      // If the chain does not answer, the known transactions stay.
    }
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

  #listPending(accountId: string): string[] {
    const entries = Object.values(this.state.nonEvmTransactions[accountId] ?? {});
    return entries.flatMap(({ transactions }) => transactions.filter(isPending).map(({ id }) => id));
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
    this.update(({ nonEvmTransactions }) => {
      delete nonEvmTransactions[accountId];
    });
  }
}

const isPending = ({ status }: KeyringTransaction): boolean =>
  status === TransactionStatus.Submitted || status === TransactionStatus.Unconfirmed;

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
  const timeOf = ({ timestamp }: KeyringTransaction) => timestamp ?? 0;
  return [...byId.values()]
    .sort((left, right) => timeOf(right) - timeOf(left))
    .filter((transaction, place) => place < MOST_KEPT || timeOf(transaction) === 0);
}
