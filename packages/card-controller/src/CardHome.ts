import { isYoungerThan } from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import type { CardHomeData } from './records';
import type { CardControllerState } from './types';

const FETCH_INTERVAL_MS = 60_000;

export type CardHomeOptions = {
  getState(): CardControllerState;
  update(change: Partial<CardControllerState>): void;
  /** The address whose card is currently shown. */
  resolveAddress(): string | undefined;
  read(address: string): Promise<CardHomeData>;
  report(error: unknown, method: string): void;
};

type Fetch = { address: string | undefined; promise: Promise<void>; isSilent: boolean };

/** Reads the data of the card's home, one request at a time for each address. */
export class CardHome {
  readonly #options: CardHomeOptions;
  #fetch: Fetch | undefined;
  #last: { address: string; at: number } | undefined;

  constructor(options: CardHomeOptions) {
    this.#options = options;
  }

  async fetch({ force = false } = {}): Promise<void> {
    const address = this.#options.resolveAddress();
    const running = this.#fetch;
    if (running && running.address === address) {
      if (force && running.isSilent) {
        // The user is now waiting for this background request.
        running.isSilent = false;
        this.#options.update({ cardHomeDataStatus: 'loading' });
      }
      return running.promise;
    }
    const wasJustRead =
      this.#last !== undefined && this.#last.address === address && isYoungerThan(FETCH_INTERVAL_MS, this.#last.at);
    if (!force && wasJustRead) return;

    const fetch: Fetch = { address, isSilent: false, promise: Promise.resolve() };
    this.#fetch = fetch;
    fetch.promise = this.#run(fetch, force).finally(() => {
      if (this.#fetch === fetch) this.#fetch = undefined;
    });
    return fetch.promise;
  }

  /** Discards the running request's result, and lets the next fetch start at once. */
  invalidate(): void {
    const wasLoading = this.#fetch !== undefined && this.#options.getState().cardHomeDataStatus === 'loading';
    this.#fetch = undefined;
    this.#last = undefined;
    if (wasLoading) this.#options.update({ cardHomeDataStatus: 'idle' });
  }

  /** Restarts a running request, because its data may be from before a change. */
  restart(): void {
    if (!this.#fetch) return;
    this.invalidate();
    this.fetch({ force: true }).catch((error) => this.#options.report(error, 'restart'));
  }

  async #run(fetch: Fetch, force: boolean): Promise<void> {
    const { getState, update, read, report } = this.#options;
    const { address } = fetch;
    const state = getState();
    const isKept =
      !force &&
      !state.cardHomeDataFetchedThisSession &&
      state.cardHomeData !== null &&
      state.cardHomeDataStatus === 'success';
    if (!address) {
      if (!isKept) update({ cardHomeDataStatus: 'error' });
      return;
    }
    fetch.isSilent = isKept && state.cardHomeDataAddress !== null && isSameAddress(state.cardHomeDataAddress, address);
    update({ cardHomeDataFetchedThisSession: true, ...(!fetch.isSilent && { cardHomeDataStatus: 'loading' }) });
    try {
      const cardHomeData = await read(address);
      // A newer request has replaced this one, so its callers wait for the newer one.
      if (this.#fetch !== fetch) return this.#fetch?.promise;
      update({
        cardHomeData,
        cardHomeDataAddress: address,
        cardHomeDataStatus: 'success',
        cardHomeDataReadAt: Date.now(),
      });
    } catch (error) {
      if (this.#fetch !== fetch) return;
      report(error, 'fetchCardHomeData');
      if (!fetch.isSilent) update({ cardHomeDataStatus: 'error' });
    }
    this.#last = { address, at: Date.now() };
  }
}
