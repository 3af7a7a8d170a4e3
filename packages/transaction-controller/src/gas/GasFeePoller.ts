import type { Hex } from '@nembra/primitives';
import type { GasFeeEstimates, TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';

const INTERVAL_MS = 10_000;

export type GasFeePollerUpdate = {
  transactionId: string;
  gasFeeEstimates?: GasFeeEstimates;
  gasFeeEstimatesLoaded?: boolean;
  layer1GasFee?: Hex;
};

export type GasFeePollerOptions = {
  getUnapprovedTransactions: () => TransactionMeta[];
  getGasFeeEstimates: (transactionMeta: TransactionMeta) => Promise<GasFeeEstimates>;
  getLayer1GasFee: (transactionMeta: TransactionMeta) => Promise<Hex | undefined>;
  onUpdate: (update: GasFeePollerUpdate) => void;
};

/** Refreshes the fee estimates of unapproved transactions. */
export class GasFeePoller {
  readonly #options: GasFeePollerOptions;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isPolling = false;

  constructor(options: GasFeePollerOptions) {
    this.#options = options;
  }

  /** Polls at once, so that a new transaction does not wait for the next round, and then while any is unapproved. */
  start(): void {
    void this.#poll();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#isPolling = false;
  }

  async #poll(): Promise<void> {
    const transactions = this.#options.getUnapprovedTransactions();
    this.#isPolling = transactions.length > 0;
    if (!this.#isPolling) return;
    const report = (error: unknown) => projectLogger('Failed to refresh what a transaction costs', error);
    await Promise.all(transactions.map((transaction) => this.#update(transaction).catch(report)));
    clearTimeout(this.#timer);
    if (this.#isPolling) this.#timer = setTimeout(() => void this.#poll(), INTERVAL_MS);
  }

  async #update(transaction: TransactionMeta): Promise<void> {
    const { getGasFeeEstimates, getLayer1GasFee, getUnapprovedTransactions, onUpdate } = this.#options;
    const report = (what: string) => (error: unknown) => projectLogger(`Failed to refresh ${what}`, error);
    const [gasFeeEstimates, layer1GasFee] = await Promise.all([
      getGasFeeEstimates(transaction).catch(report('the gas fee estimates')),
      getLayer1GasFee(transaction).catch(report('the layer-1 gas fee')),
    ]);
    // The user may have approved it meanwhile, and an approved transaction must not change.
    if (!getUnapprovedTransactions().some(({ id }) => id === transaction.id)) return;
    onUpdate({
      transactionId: transaction.id,
      ...(gasFeeEstimates && { gasFeeEstimates, gasFeeEstimatesLoaded: true }),
      ...(layer1GasFee && { layer1GasFee }),
    });
  }
}
