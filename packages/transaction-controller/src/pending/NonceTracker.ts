import { Mutex } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import type { NonceLock, TransactionMeta } from '../types';

export type NonceTrackerOptions = {
  /** The number of transactions of the account that the chain has confirmed. */
  getNetworkNonce: (address: Hex, networkClientId: string) => Promise<number>;
  getPendingTransactions: (address: Hex) => TransactionMeta[];
  getConfirmedTransactions: (address: Hex) => TransactionMeta[];
};

/** Gives out the nonces of one chain, to one payment of an account at a time. */
export class NonceTracker {
  readonly #options: NonceTrackerOptions;
  readonly #accountLocks = new Map<string, Mutex>();
  readonly #chainLock = new Mutex();

  constructor(options: NonceTrackerOptions) {
    this.#options = options;
  }

  /** Holds back the choice of nonces while the states of pending transactions change. */
  acquireChainLock(): Promise<() => void> {
    return this.#chainLock.acquire();
  }

  /**
   * The next nonce of an account. Whoever gets it must release the lock on every path: nobody else gets one until then.
   */
  async getNonceLock(address: Hex, networkClientId: string): Promise<NonceLock> {
    const key = address.toLowerCase();
    const accountLock = this.#accountLocks.get(key) ?? new Mutex();
    this.#accountLocks.set(key, accountLock);
    const releaseLock = await accountLock.acquire();
    try {
      const networkNonce = await this.#options.getNetworkNonce(address, networkClientId);
      const releaseChain = await this.#chainLock.acquire();
      const choice = this.#chooseNonce(address, networkNonce);
      releaseChain();
      return { ...choice, releaseLock };
    } catch (error) {
      releaseLock();
      throw error;
    }
  }

  #chooseNonce(address: Hex, networkNonce: number) {
    const pendingNonces = noncesOf(this.#options.getPendingTransactions(address));
    const confirmedNonces = noncesOf(this.#options.getConfirmedTransactions(address));
    // A node may lag behind what another one has already confirmed.
    const firstFreeNonce = Math.max(networkNonce, ...confirmedNonces.map((nonce) => nonce + 1));
    let nextNonce = firstFreeNonce;
    // A gap left by a payment that never went out is filled first, or all later ones would wait for ever.
    while (pendingNonces.includes(nextNonce)) nextNonce += 1;
    return { nextNonce, nonceDetails: { networkNonce, firstFreeNonce, pendingNonces } };
  }
}

function noncesOf(transactions: TransactionMeta[]): number[] {
  return transactions.flatMap(({ txParams: { nonce } }) => (nonce === undefined ? [] : [Number(nonce)]));
}
