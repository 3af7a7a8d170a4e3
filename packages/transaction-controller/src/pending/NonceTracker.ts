import { Mutex } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import { isAuthorizationSigned, recoverAuthorizationAuthority } from '../eip7702/authorizations';
import type { NonceLock, TransactionMeta } from '../types';

export type NonceTrackerOptions = {
  /** The number of transactions of the account that the chain has confirmed. */
  getNetworkNonce: (address: Hex, networkClientId: string) => Promise<number>;
  /** The same with what waits at the node, perhaps from another device with the same account. */
  getPendingNonce: (address: Hex, networkClientId: string) => Promise<number>;
  getPendingTransactions: (address: Hex) => TransactionMeta[];
  getConfirmedTransactions: (address: Hex) => TransactionMeta[];
};

/** A node lags for seconds. What it still does not count after this, the chain has lost: it was reset or reorganised. */
const LONGEST_LAG_MS = 60_000;

/** Gives out the nonces of one chain, to one payment of an account at a time. */
export class NonceTracker {
  readonly #options: NonceTrackerOptions;
  readonly #accountLocks = new Map<string, Mutex>();
  readonly #chainLock = new Mutex();
  /** When transactions were found in their blocks, by id. */
  readonly #minedAt = new Map<string, number>();

  constructor(options: NonceTrackerOptions) {
    this.#options = options;
  }

  /** Holds back the choice of nonces while the states of pending transactions change. */
  acquireChainLock(): Promise<() => void> {
    return this.#chainLock.acquire();
  }

  /** For a while the transaction's nonce counts as used, whatever a node says. */
  noteMined(transactionId: string): void {
    this.#minedAt.set(transactionId, Date.now());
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
      const [networkNonce, waitingNonce] = await Promise.all([
        this.#options.getNetworkNonce(address, networkClientId),
        // Not every node tells what waits there.
        this.#options.getPendingNonce(address, networkClientId).catch(() => 0),
      ]);
      const releaseChain = await this.#chainLock.acquire();
      const choice = await this.#chooseNonce(address, networkNonce, waitingNonce).finally(releaseChain);
      return { ...choice, releaseLock };
    } catch (error) {
      releaseLock();
      throw error;
    }
  }

  async #chooseNonce(address: Hex, networkNonce: number, waitingNonce: number) {
    const { getConfirmedTransactions, getPendingTransactions } = this.#options;
    // A node may lag behind what another one has just confirmed. An older record that is ahead of the chain would put
    // the payment behind a gap, where it waits for ever.
    const isJustMined = ({ id }: TransactionMeta) => Date.now() - (this.#minedAt.get(id) ?? 0) < LONGEST_LAG_MS;
    const [pendingNonces, confirmedNonces] = await Promise.all([
      noncesOf(getPendingTransactions(address)),
      noncesOf(getConfirmedTransactions(address).filter(isJustMined)),
    ]);
    const firstFreeNonce = Math.max(networkNonce, waitingNonce, ...confirmedNonces.map((nonce) => nonce + 1));
    let nextNonce = firstFreeNonce;
    // A gap left by a payment that never went out is filled first, or all later ones would wait for ever.
    while (pendingNonces.includes(nextNonce)) nextNonce += 1;
    return { nextNonce, nonceDetails: { networkNonce, firstFreeNonce, pendingNonces } };
  }
}

/** An authorization by the sender uses up a nonce of its own, beside that of its transaction. */
async function noncesOf(transactions: TransactionMeta[]): Promise<number[]> {
  const nonces: number[] = [];
  for (const { txParams } of transactions) {
    if (txParams.nonce === undefined) continue;
    nonces.push(Number(txParams.nonce));
    for (const authorization of txParams.authorizationList?.filter(isAuthorizationSigned) ?? []) {
      const authority = await recoverAuthorizationAuthority(authorization);
      if (isSameHex(authority, txParams.from)) nonces.push(Number(authorization.nonce));
    }
  }
  return nonces;
}
