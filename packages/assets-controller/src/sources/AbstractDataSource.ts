import { Poller } from '@nembra/controller-host';
import { type CaipChainId, toErrorMessage } from '@nembra/primitives';
import { haveSameItems } from '../collections';
import { log } from '../log';
import { takeReadNumber } from '../ReadOrder';
import { mergeDataResponses } from '../responses';
import type { DataRequest, DataResponse } from '../types';
import type { Middleware } from './middleware';

export type OnAssetsUpdate = (response: DataResponse, request?: DataRequest) => Promise<void>;

export type SubscriptionRequest = {
  request: DataRequest;
  subscriptionId: string;
  /** A subscription with this key is running, and is changed in place. */
  isUpdate: boolean;
  onAssetsUpdate: OnAssetsUpdate;
};

export type ActiveSubscription = { request: DataRequest; onAssetsUpdate: OnAssetsUpdate; cleanup(): void };

export type OnActiveChainsUpdated = (sourceName: string, chains: CaipChainId[], previous: CaipChainId[]) => void;

/**
 * The time between two reads of the balances, unless the app passes another `balancePollingInterval`, as it does in
 * builds with the VORN back end.
 */
export const BALANCE_POLLING_INTERVAL_MS = 30_000;

export type DataSourceOptions = {
  name: string;
  /** For a source that reads no balances. The others get their interval with each subscription. */
  pollInterval?: number;
  onActiveChainsUpdated?: OnActiveChainsUpdated;
};

/** Serves some chains. From a subclass's `fetch`, this class builds its middleware and its subscriptions. */
export abstract class AbstractDataSource {
  protected readonly activeSubscriptions = new Map<string, ActiveSubscription>();
  protected readonly poller: Poller;
  readonly #options: DataSourceOptions;
  #activeChains: CaipChainId[] = [];

  constructor(options: DataSourceOptions) {
    this.#options = options;
    this.poller = new Poller(options.pollInterval ?? BALANCE_POLLING_INTERVAL_MS);
  }

  /** Does not throw for single chains: those that it does not serve or could not read are in `errors`. */
  abstract fetch(request: DataRequest): Promise<DataResponse>;

  getName(): string {
    return this.#options.name;
  }

  getActiveChainsSync(): CaipChainId[] {
    return this.#activeChains;
  }

  /** Serves the chains that it can, and passes the others on. */
  get assetsMiddleware(): Middleware {
    return async (context, next) => {
      const { request, response } = context;
      const chainIds = request.chainIds.filter((chainId) => this.#activeChains.includes(chainId));
      if (chainIds.length === 0) return next(context);
      log('Middleware fetching', {
        chains: chainIds,
        accounts: request.accountsWithSupportedChains.map(({ account }) => account.id),
      });
      const result = await this.fetch({ ...request, chainIds });
      const handled = chainIds.filter((chainId) => result.errors?.[chainId] === undefined);
      mergeDataResponses(response, result);
      // This source has read chains that an earlier one failed on.
      for (const chainId of handled) delete response.errors?.[chainId];
      return next({
        response,
        request: { ...request, chainIds: request.chainIds.filter((id) => !handled.includes(id)) },
      });
    };
  }

  /** Runs at most one poll for each key. */
  async subscribe({ request, subscriptionId, isUpdate, onAssetsUpdate }: SubscriptionRequest): Promise<void> {
    const running = isUpdate ? this.activeSubscriptions.get(subscriptionId) : undefined;
    if (running) {
      const addedChains = request.chainIds.filter((chainId) => !running.request.chainIds.includes(chainId));
      running.request = request;
      if (addedChains.length > 0) await this.poll(subscriptionId, { chainIds: addedChains });
      return;
    }
    void this.unsubscribe(subscriptionId);
    const subscription: ActiveSubscription = { request, onAssetsUpdate, cleanup: () => {} };
    this.activeSubscriptions.set(subscriptionId, subscription);
    if (request.updateInterval) this.poller.intervalMs = request.updateInterval;
    subscription.cleanup = this.startPolling(subscriptionId);
  }

  async unsubscribe(subscriptionId: string): Promise<void> {
    const subscription = this.activeSubscriptions.get(subscriptionId);
    if (!subscription) return;
    subscription.cleanup();
    this.activeSubscriptions.delete(subscriptionId);
    log('Unsubscribed and stopped polling', { subscriptionId });
  }

  destroy(): void {
    log(`Destroying ${this.getName()}`);
    for (const subscriptionId of [...this.activeSubscriptions.keys()]) void this.unsubscribe(subscriptionId);
  }

  /** Returns the function that stops the polling. */
  protected startPolling(subscriptionId: string): () => void {
    const token = this.poller.startPolling(() => this.poll(subscriptionId));
    return () => this.poller.stopPollingByPollingToken(token);
  }

  /**
   * Reads once for a subscription and delivers the result, unless the subscription has ended meanwhile. Never throws.
   */
  protected async poll(
    subscriptionId: string,
    changes: Partial<DataRequest> = {},
    failure = 'Failed to update assets',
  ): Promise<void> {
    const subscription = this.activeSubscriptions.get(subscriptionId);
    if (!subscription) return;
    const request = { ...subscription.request, forceUpdate: true, readNumber: takeReadNumber(), ...changes };
    try {
      const response = await this.fetch(request);
      if (this.activeSubscriptions.get(subscriptionId) === subscription)
        await subscription.onAssetsUpdate(response, request);
    } catch (error) {
      log(failure, { subscriptionId, chains: request.chainIds, error });
    }
  }

  protected updateActiveChains(chains: CaipChainId[]): void {
    const previous = this.#activeChains;
    this.#activeChains = chains;
    if (!haveSameItems(chains, previous)) this.#options.onActiveChainsUpdated?.(this.getName(), chains, previous);
  }
}

export function describeFailure(error: unknown): string {
  return `Fetch failed: ${toErrorMessage(error)}`;
}
