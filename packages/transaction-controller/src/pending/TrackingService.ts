import type { NetworkClient } from '@nembra/network-controller';
import type { Hex } from '@nembra/primitives';
import type { TransactionControllerMessenger } from '../messenger';
import type { TransactionMeta } from '../types';
import { projectLogger } from '../utils/log';
import { getNetworkClient, getNetworkClientId } from '../utils/network';
import type { NonceTracker } from './NonceTracker';
import type { PendingTransactionTracker } from './PendingTransactionTracker';

type TrackedClient = { client: NetworkClient; tracker: PendingTransactionTracker };

export type TrackingServiceOptions = {
  createNonceTracker: (chainId: Hex) => NonceTracker;
  createPendingTransactionTracker: (network: {
    client: NetworkClient;
    networkClientId: string;
  }) => PendingTransactionTracker;
  getPendingTransactions: () => TransactionMeta[];
  messenger: TransactionControllerMessenger;
};

/** Keeps one nonce tracker for each chain, and a tracker of pending transactions for each network client in use. */
export class TrackingService {
  readonly #options: TrackingServiceOptions;
  // Nonce trackers hold locks, so they must outlive a change of the chain's endpoints.
  readonly #nonceTrackers = new Map<Hex, NonceTracker>();
  readonly #trackedClients = new Map<string, TrackedClient>();

  constructor(options: TrackingServiceOptions) {
    this.#options = options;
  }

  getNonceTracker(chainId: Hex): NonceTracker {
    const nonceTracker = this.#nonceTrackers.get(chainId) ?? this.#options.createNonceTracker(chainId);
    this.#nonceTrackers.set(chainId, nonceTracker);
    return nonceTracker;
  }

  /** The default client of a record's chain. The user may have left the record's own one because it was silent. */
  getNetworkClientId({ chainId }: { chainId?: Hex }): string {
    return getNetworkClientId({ messenger: this.#options.messenger, chainId });
  }

  isServedBy(transaction: TransactionMeta, networkClientId: string): boolean {
    try {
      return this.getNetworkClientId(transaction) === networkClientId;
    } catch {
      // The chain was removed. The transaction is followed again once the chain is back.
      return false;
    }
  }

  /** Starts trackers for the clients that serve pending transactions, and stops those of replaced clients. */
  trackPendingTransactions(): void {
    for (const [networkClientId, { client, tracker }] of this.#trackedClients) {
      if (this.#findClient(networkClientId)?.blockTracker === client.blockTracker) continue;
      tracker.stop();
      this.#trackedClients.delete(networkClientId);
    }
    for (const transaction of this.#options.getPendingTransactions()) {
      try {
        this.#track(this.getNetworkClientId(transaction));
      } catch (error) {
        projectLogger('No network serves a pending transaction', transaction.id, error);
      }
    }
    for (const { tracker } of this.#trackedClients.values()) tracker.startIfPendingTransactions();
  }

  async checkPendingTransactions(): Promise<void> {
    await Promise.all([...this.#trackedClients.values()].map(({ tracker }) => tracker.checkTransactions()));
  }

  stop(): void {
    for (const { tracker } of this.#trackedClients.values()) tracker.stop();
    this.#trackedClients.clear();
  }

  #track(networkClientId: string): void {
    if (this.#trackedClients.has(networkClientId)) return;
    const client = getNetworkClient({ messenger: this.#options.messenger, networkClientId });
    const tracker = this.#options.createPendingTransactionTracker({ client, networkClientId });
    this.#trackedClients.set(networkClientId, { client, tracker });
  }

  #findClient(networkClientId: string): NetworkClient | undefined {
    try {
      return getNetworkClient({ messenger: this.#options.messenger, networkClientId });
    } catch {
      return undefined;
    }
  }
}
