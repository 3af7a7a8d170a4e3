import { isYoungerThan, Mutex } from '@nembra/controller-host';
import { type Hex, isSameHex } from '@nembra/primitives';
import { isAuthorizationSigned, recoverAuthorizationAuthority } from '../eip7702/authorizations';
import type { NonceLock, TransactionMeta } from '../types';

export type NonceTrackerOptions = {
  /** The number of transactions of the account that the chain has confirmed. */
  getNetworkNonce: (address: Hex, networkClientId: string) => Promise<number>;
  /**
   * The number of confirmed and pending transactions that the node has, perhaps also from another device with the
   * account.
   */
  getPendingNonce: (address: Hex, networkClientId: string) => Promise<number>;
  getPendingTransactions: (address: Hex) => TransactionMeta[];
  getConfirmedTransactions: (address: Hex) => TransactionMeta[];
};

export type ReserveOptions = { isFollowing?: boolean };
/** The number of confirmed transactions, and that of the confirmed and waiting ones. */
type Counts = { networkNonce: number; waitingNonce: number; askedAt: number };

/**
 * Nodes lag for seconds. A transaction that a node does not count after this time was lost in a reset or
 * reorganisation of the chain.
 */
const LONGEST_LAG_MS = 60_000;
/** A device can take minutes to sign a payment. What the node said before no longer holds for the payment's fee. */
const COUNTS_LIFE_MS = 10_000;

/** Assigns the nonces of one chain, to one payment of an account at a time. */
export class NonceTracker {
  readonly #options: NonceTrackerOptions;
  readonly #accountLocks = new Map<string, Mutex>();
  readonly #chainLock = new Mutex();
  /** By account: the counts that the node has given last. */
  readonly #counts = new Map<string, Counts>();
  /** By transaction id: when the transaction was found in its block. */
  readonly #minedAt = new Map<string, number>();

  constructor(options: NonceTrackerOptions) {
    this.#options = options;
  }

  /** Delays new nonces while the states of pending transactions change. */
  acquireChainLock(): Promise<() => void> {
    return this.#chainLock.acquire();
  }

  /** Counts the transaction's nonce as used for a while, even if a lagging node does not. */
  noteMined(transactionId: string): void {
    this.#minedAt.set(transactionId, Date.now());
  }

  /**
   * Returns the next nonce of an account. The caller must release the lock on every path: until then no other payment
   * of the account gets a nonce. With `isFollowing`, the node is not asked again if it has answered a moment ago, for
   * the payment before this one.
   */
  async getNonceLock(
    address: Hex,
    networkClientId: string,
    { isFollowing = false }: ReserveOptions = {},
  ): Promise<NonceLock> {
    const key = address.toLowerCase();
    const accountLock = this.#accountLocks.get(key) ?? new Mutex();
    this.#accountLocks.set(key, accountLock);
    const releaseLock = await accountLock.acquire();
    try {
      const known = isFollowing ? this.#counts.get(key) : undefined;
      const isRecent = known && isYoungerThan(COUNTS_LIFE_MS, known.askedAt);
      const counts = isRecent ? known : await this.#fetchCounts(address, networkClientId);
      this.#counts.set(key, counts);
      const releaseChain = await this.#chainLock.acquire();
      const choice = await this.#chooseNonce(address, counts).finally(releaseChain);
      return { ...choice, releaseLock };
    } catch (error) {
      releaseLock();
      throw error;
    }
  }

  async #fetchCounts(address: Hex, networkClientId: string): Promise<Counts> {
    const askedAt = Date.now();
    const [networkNonce, waitingNonce] = await Promise.all([
      this.#options.getNetworkNonce(address, networkClientId),
      // Some nodes do not report pending transactions.
      this.#options.getPendingNonce(address, networkClientId).catch(() => 0),
    ]);
    return { networkNonce, waitingNonce, askedAt };
  }

  async #chooseNonce(address: Hex, { networkNonce, waitingNonce }: Counts) {
    const { getConfirmedTransactions, getPendingTransactions } = this.#options;
    // A node may lag behind a transaction that another node has just confirmed. Older records do not count: if they
    // were ahead of the chain, the payment would wait for ever behind a gap.
    const isJustMined = ({ id }: TransactionMeta) => isYoungerThan(LONGEST_LAG_MS, this.#minedAt.get(id) ?? 0);
    const [pendingNonces, confirmedNonces] = await Promise.all([
      noncesOf(getPendingTransactions(address)),
      noncesOf(getConfirmedTransactions(address).filter(isJustMined)),
    ]);
    const firstFreeNonce = Math.max(networkNonce, waitingNonce, ...confirmedNonces.map((nonce) => nonce + 1));
    let nextNonce = firstFreeNonce;
    // A gap left by a payment that was never sent is filled first, or all later ones would wait for ever.
    while (pendingNonces.includes(nextNonce)) nextNonce += 1;
    const ownNonces = new Set([...pendingNonces, ...confirmedNonces]);
    const ownCount = [...ownNonces].filter((nonce) => nonce >= networkNonce && nonce < waitingNonce).length;
    const isBehindOthers = waitingNonce - networkNonce > ownCount;
    return { nextNonce, nonceDetails: { networkNonce, firstFreeNonce, pendingNonces, isBehindOthers } };
  }
}

/** An authorization by the sender uses a nonce of its own, in addition to the transaction's. */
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
