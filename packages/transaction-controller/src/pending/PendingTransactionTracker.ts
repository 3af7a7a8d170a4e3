import type { BlockTracker } from '@nembra/network-controller';
import { type Hex, toHex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import { type TransactionMeta, type TransactionReceipt, TransactionStatus } from '../types';
import { EventHub } from '../utils/EventHub';
import { TransactionRevertedError } from '../utils/errors';
import { projectLogger } from '../utils/log';
import type { NetworkRequest } from '../utils/network';
import { findReceipt, getBaseFee, getConfirmedNonce, getPendingNonce, hasReverted } from './receipts';
import { isTransactionKnown } from './sendRawTransaction';

export type PendingTransactionEvents = {
  'transaction-confirmed': [transactionMeta: TransactionMeta];
  'transaction-dropped': [transactionMeta: TransactionMeta];
  'transaction-failed': [transactionMeta: TransactionMeta, error: Error];
  'transaction-updated': [transactionMeta: TransactionMeta, note: string];
};

export type PendingTransactionTrackerOptions = {
  blockTracker: BlockTracker;
  /** Delays new nonces while the states of pending transactions change. */
  getGlobalLock: () => Promise<() => void>;
  /** The transactions that this network client serves. */
  getTransactions: () => TransactionMeta[];
  hooks: {
    /** Return false to skip a transaction that is followed elsewhere. */
    beforeCheckPendingTransaction: (transactionMeta: TransactionMeta) => Promise<boolean> | boolean;
  };
  messenger: TransactionControllerMessenger;
  networkClientId: string;
  /** Whether a pending transaction of the same sender and chain has this nonce. */
  isNonceInUse: (transactionMeta: TransactionMeta, nonce: number) => boolean;
  /** Called when the node does not have the transaction and its nonce is still free. */
  onLostTransaction: (transactionMeta: TransactionMeta, looks: number) => Promise<void>;
};

// A node may know a block before its receipts, and some chains make several blocks a second.
const POLLS_UNTIL_DROPPED = 3;
const LEAST_MS_UNTIL_DROPPED = 15_000;

const LOOKS_UNTIL_GAP = 3;

// Most payments are mined within seconds, sooner than the next regular poll.
const EAGER_POLL_MS = 2_000;
const EAGER_POLLS = 15;

/** Follows the submitted transactions of one chain until each has ended. */
export class PendingTransactionTracker {
  readonly hub = new EventHub<PendingTransactionEvents>();
  readonly #options: PendingTransactionTrackerOptions;
  readonly #network: NetworkRequest;
  /** For transactions whose nonce is used: since when, and at which blocks, no receipt was found. */
  readonly #withoutReceipt = new Map<string, { since: number; blocks: Set<Hex | null> }>();
  readonly #looksForLost = new Map<string, number>();
  #isRunning = false;
  #check: Promise<void> | undefined;
  #eagerPolls = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(options: PendingTransactionTrackerOptions) {
    this.#options = options;
    this.#network = { messenger: options.messenger, networkClientId: options.networkClientId };
  }

  /** Starts polling if transactions are pending. A new transaction is polled more often at first. */
  startIfPendingTransactions(): void {
    if (this.#pendingTransactions().length === 0) {
      this.stop();
      return;
    }
    if (!this.#isRunning) this.#options.blockTracker.on('latest', this.#onLatestBlock);
    this.#isRunning = true;
    this.#eagerPolls = 0;
    this.#pollSoon();
  }

  stop(): void {
    clearTimeout(this.#timer);
    if (!this.#isRunning) return;
    this.#isRunning = false;
    this.#options.blockTracker.removeListener('latest', this.#onLatestBlock);
  }

  async checkTransactions(): Promise<void> {
    this.#check ??= this.#checkAll().finally(() => {
      this.#check = undefined;
    });
    await this.#check;
  }

  readonly #onLatestBlock = () => {
    void this.checkTransactions();
  };

  #pollSoon(): void {
    clearTimeout(this.#timer);
    if (this.#eagerPolls >= EAGER_POLLS) return;
    this.#eagerPolls += 1;
    this.#timer = setTimeout(async () => {
      await this.checkTransactions();
      if (this.#isRunning) this.#pollSoon();
    }, EAGER_POLL_MS);
  }

  #pendingTransactions(): TransactionMeta[] {
    return this.#options
      .getTransactions()
      .filter(({ status, hash }) => status === TransactionStatus.submitted && hash !== undefined);
  }

  /** The current record, if it is still pending. */
  #stillPending(id: string): TransactionMeta | undefined {
    return this.#pendingTransactions().find((transaction) => transaction.id === id);
  }

  async #checkAll(): Promise<void> {
    for (const { id } of this.#pendingTransactions()) {
      await this.#checkOne(id).catch((error) => projectLogger('Failed to check a pending transaction', id, error));
    }
    if (this.#pendingTransactions().length === 0) this.stop();
  }

  async #checkOne(id: string): Promise<void> {
    const transaction = this.#stillPending(id);
    if (!transaction?.hash || !(await this.#options.hooks.beforeCheckPendingTransaction(transaction))) return;

    const hashes = [transaction.hash, ...(transaction.relay?.hashes ?? [])];
    const receipt = await findReceipt({ ...this.#network, hashes });
    if (!receipt) {
      await this.#checkWithoutReceipt(transaction);
      return;
    }
    const baseFeePerGas =
      receipt.blockHash &&
      (await getBaseFee({ ...this.#network, blockHash: receipt.blockHash }).catch((error) => {
        projectLogger('Failed to read the base fee of a block', error);
      }));

    await this.#settle(id, (current) => this.#end(current, receipt, baseFeePerGas || undefined));
  }

  #end(
    { missingNonce: _used, ...current }: TransactionMeta,
    receipt: TransactionReceipt,
    baseFeePerGas: Hex | undefined,
  ): void {
    const { transactionHash: hash = current.hash } = receipt;
    const ended: TransactionMeta = { ...current, hash, txReceipt: receipt, ...(baseFeePerGas && { baseFeePerGas }) };
    if (hasReverted(receipt)) {
      this.hub.emit('transaction-updated', ended, 'PendingTransactionTracker - Receipt of a reverted transaction');
      this.hub.emit('transaction-failed', ended, new TransactionRevertedError('Transaction failed. It was reverted.'));
    } else {
      const confirmed: TransactionMeta = { ...ended, status: TransactionStatus.confirmed };
      this.hub.emit('transaction-updated', confirmed, 'PendingTransactionTracker - Transaction confirmed');
      this.hub.emit('transaction-confirmed', confirmed);
    }
  }

  async #checkWithoutReceipt({ id, hash, relay, txParams: { from, nonce } }: TransactionMeta): Promise<void> {
    if (!hash || nonce === undefined) return;
    const confirmedNonce = await getConfirmedNonce({ ...this.#network, address: from });
    if (confirmedNonce <= Number(nonce)) {
      this.#withoutReceipt.delete(id);
      await this.#lookForLost(id);
      await this.#lookForGap(id, confirmedNonce);
      return;
    }
    // Measured with `performance.now()`, since the phone's clock can be changed meanwhile.
    const { since, blocks } = this.#withoutReceipt.get(id) ?? { since: performance.now(), blocks: new Set() };
    blocks.add(await this.#options.blockTracker.getLatestBlock());
    this.#withoutReceipt.set(id, { since, blocks });
    if (blocks.size < POLLS_UNTIL_DROPPED || performance.now() - since < LEAST_MS_UNTIL_DROPPED) return;
    for (const form of new Set([hash, ...(relay?.hashes ?? [])])) {
      if (await isTransactionKnown({ ...this.#network, hash: form })) return;
    }
    await this.#settle(id, (current) => this.hub.emit('transaction-dropped', current));
  }

  /** Records the nonce that a transaction waits for when neither this wallet nor the node has a transaction with it. */
  async #lookForGap(id: string, confirmedNonce: number): Promise<void> {
    const transaction = this.#stillPending(id);
    if (!transaction) return;
    const { from, nonce } = transaction.txParams;
    const isNext = confirmedNonce === Number(nonce);
    const waitingNonce = isNext ? 0 : await getPendingNonce({ ...this.#network, address: from });
    const firstUnused = Math.max(confirmedNonce, waitingNonce);
    const current = this.#stillPending(id);
    if (!current) return;
    // The previous transaction may still be on its way between nodes.
    const isSettled = (this.#looksForLost.get(id) ?? 0) >= LOOKS_UNTIL_GAP;
    const isMissing = isSettled && firstUnused < Number(nonce) && !this.#options.isNonceInUse(current, firstUnused);
    const missingNonce = isMissing ? toHex(firstUnused) : undefined;
    if (missingNonce === current.missingNonce) return;
    const { missingNonce: _old, ...others } = current;
    const updated = missingNonce ? { ...others, missingNonce } : others;
    this.hub.emit('transaction-updated', updated, 'PendingTransactionTracker - What the transaction waits for');
  }

  /** Reports a final state while no nonce is being chosen, unless the transaction has ended meanwhile. */
  async #settle(id: string, report: (current: TransactionMeta) => void): Promise<void> {
    const release = await this.#options.getGlobalLock();
    try {
      const current = this.#stillPending(id);
      if (!current) return;
      this.#withoutReceipt.delete(id);
      this.#looksForLost.delete(id);
      report(current);
    } finally {
      release();
    }
  }

  /** Nodes forget cheap transactions, and one whose publication got no answer may never have arrived. */
  async #lookForLost(id: string): Promise<void> {
    const looks = (this.#looksForLost.get(id) ?? 0) + 1;
    this.#looksForLost.set(id, looks);
    // Asks less and less often: at the first, second, fourth and eighth check.
    if ((looks & (looks - 1)) !== 0) return;
    const hash = this.#stillPending(id)?.hash;
    if (!hash) return;
    const isKnown = await isTransactionKnown({ ...this.#network, hash });
    const current = this.#stillPending(id);
    if (!current) return;
    if (!isKnown) {
      await this.#options.onLostTransaction(current, looks);
    } else if (current.isUnacknowledged) {
      const { isUnacknowledged: _wasUnacknowledged, ...acknowledged } = current;
      this.hub.emit('transaction-updated', acknowledged, 'PendingTransactionTracker - The node has the transaction');
    }
  }
}
