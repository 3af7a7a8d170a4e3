/*
 * Forwards requests and block tracker calls to whichever network client is current. Subscriptions
 * are also recorded here, because `pointAt` has to carry them from the old block tracker to the
 * new one.
 */
import type { Hex } from '@nembra/primitives';
import { EthQuery } from './client';
import type { BlockTracker, NetworkClient, Provider } from './types';

type Event = 'latest' | 'error';
type Listener = (value: never) => void;

/**
 * The provider and block tracker of the selected network. Holders can keep them: a switch only changes the client
 * behind them.
 */
export class SelectedClientProxies {
  #client: NetworkClient;
  readonly #listeners: { event: Event; listener: Listener }[] = [];

  readonly provider = new EthQuery({
    // Field initializers run before the constructor body, so `#client` is still unset here.
    // Reading it inside the function delays that to each request, which then also follows a
    // switch.
    request: (request) => this.#client.provider.request(request),
  } satisfies Provider);

  readonly blockTracker: BlockTracker = {
    getLatestBlock: () => this.#client.blockTracker.getLatestBlock(),
    checkForLatestBlock: () => this.#client.blockTracker.checkForLatestBlock(),
    getCurrentBlock: (): Hex | null => this.#client.blockTracker.getCurrentBlock(),
    on: (event: Event, listener: Listener) => {
      this.#listeners.push({ event, listener });
      listen(this.#client.blockTracker, event, listener);
    },
    removeListener: (event: Event, listener: Listener) => {
      const index = this.#listeners.findIndex((entry) => entry.event === event && entry.listener === listener);
      // An unknown listener gives -1, and `splice(-1, 1)` would drop the last entry.
      if (index >= 0) this.#listeners.splice(index, 1);
      this.#client.blockTracker.removeListener(event, listener);
    },
    // Only the controller destroys the client.
    destroy: () => {},
  };

  constructor(client: NetworkClient) {
    this.#client = client;
  }

  pointAt(client: NetworkClient): void {
    if (client === this.#client) return;
    // This must happen before `#client` is replaced, or the old tracker would keep its listeners
    // and go on calling them.
    for (const { event, listener } of this.#listeners) this.#client.blockTracker.removeListener(event, listener);
    this.#client = client;
    for (const { event, listener } of this.#listeners) listen(client.blockTracker, event, listener);
  }
}

function listen(blockTracker: BlockTracker, event: Event, listener: Listener): void {
  if (event === 'latest') blockTracker.on('latest', listener as (blockNumber: Hex) => void);
  else blockTracker.on('error', listener as (error: unknown) => void);
}
