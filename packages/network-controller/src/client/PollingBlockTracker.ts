import { isYoungerThan } from '@nembra/controller-host';
import { type Hex, isHex } from '@nembra/primitives';
import type { BlockTracker, Provider } from '../types';
import { Listeners } from './Listeners';

export type BlockTrackerOptions = {
  /** In milliseconds, like `retryTimeout`. */
  pollingInterval?: number;
  retryTimeout?: number;
};

/**
 * Follows the newest block. It polls only while there are listeners; otherwise it asks the node when a block is
 * needed.
 */
export class PollingBlockTracker implements BlockTracker {
  readonly #provider: Provider;
  readonly #pollingInterval: number;
  readonly #retryTimeout: number;
  readonly #listeners = new Listeners();
  #current: { number: Hex; seenAt: number; newSince: number } | undefined;
  #check: Promise<Hex> | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isPolling = false;

  constructor({
    provider,
    pollingInterval = 20_000,
    retryTimeout = 20_000,
  }: BlockTrackerOptions & { provider: Provider }) {
    this.#provider = provider;
    this.#pollingInterval = pollingInterval;
    this.#retryTimeout = retryTimeout;
  }

  getCurrentBlock(): Hex | null {
    return this.#current?.number ?? null;
  }

  async getLatestBlock({ maxAgeMs = this.#pollingInterval }: { maxAgeMs?: number } = {}): Promise<Hex> {
    const isFresh = this.#current && isYoungerThan(maxAgeMs, this.#current.seenAt);
    return this.#current && isFresh ? this.#current.number : this.checkForLatestBlock();
  }

  /** Asks the node for the newest block. Concurrent callers share one request. */
  checkForLatestBlock(): Promise<Hex> {
    this.#check ??= this.#askNode().finally(() => {
      this.#check = undefined;
    });
    return this.#check;
  }

  /** Uses a newer block number from another response. */
  noteBlock(blockNumber: Hex): void {
    if (!this.#current || BigInt(blockNumber) > BigInt(this.#current.number)) this.#accept(blockNumber);
  }

  /**
   * Like `noteBlock`, but the next request to the node is not delayed. Does nothing before the first block is known.
   */
  raiseBlock(blockNumber: Hex): void {
    if (!this.#current || BigInt(blockNumber) <= BigInt(this.#current.number)) return;
    const { seenAt } = this.#current;
    this.#current = { number: blockNumber, newSince: Date.now(), seenAt };
    this.#listeners.tell('latest', blockNumber);
  }

  on(event: 'latest' | 'error', listener: (value: never) => void): void {
    this.#listeners.add(event, listener);
    if (event !== 'latest' || this.#isPolling) return;
    this.#isPolling = true;
    void this.#poll();
  }

  removeListener(event: 'latest' | 'error', listener: (value: never) => void): void {
    this.#listeners.remove(event, listener);
    if (!this.#listeners.has('latest')) this.#stopPolling();
  }

  destroy(): void {
    this.#listeners.clear();
    this.#stopPolling();
  }

  async #askNode(): Promise<Hex> {
    const blockNumber = await this.#provider.request({ method: 'eth_blockNumber', params: [] });
    if (!isHex(blockNumber)) throw new Error('The node gave no block number');
    this.#accept(blockNumber);
    return this.#current?.number ?? blockNumber;
  }

  #accept(blockNumber: Hex): void {
    const now = Date.now();
    const { number, newSince } = this.#current ?? {};
    if (number !== undefined && newSince !== undefined) {
      const isBehind = BigInt(blockNumber) < BigInt(number);
      // One of the provider's nodes may lag behind the others. If the number stays lower, the chain was reset.
      const isReset = !isYoungerThan(2 * this.#pollingInterval, newSince);
      if (blockNumber === number || (isBehind && !isReset)) {
        this.#current = { number, newSince, seenAt: now };
        return;
      }
    }
    this.#current = { number: blockNumber, seenAt: now, newSince: now };
    this.#listeners.tell('latest', blockNumber);
  }

  async #poll(): Promise<void> {
    let delay = this.#pollingInterval;
    try {
      await this.checkForLatestBlock();
    } catch (error) {
      delay = this.#retryTimeout;
      this.#listeners.tell('error', error);
    }
    if (!this.#isPolling) return;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#poll(), delay);
  }

  #stopPolling(): void {
    this.#isPolling = false;
    clearTimeout(this.#timer);
  }
}
