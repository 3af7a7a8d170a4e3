/*
 * Opens one feed at several providers and gives the caller a single callback and a single function
 * that ends it everywhere. Positions, orders and accounts go through `#join`, which keeps each
 * provider's last list for that one subscription and reports the joined list on each update.
 * Prices go into a cache that the price subscriptions share and the getters read. Order fills are
 * passed on as they come, without being kept. All of them open through `#subscribe`, which undoes
 * a half-made subscription.
 */
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsPlatformDependencies } from '../types/platform';
import type { PerpsAccountSelection, PerpsPricesParams, PerpsProvider, Unsubscribe } from '../types/provider';
import type {
  PerpsAccountState,
  PerpsOrder,
  PerpsOrderFill,
  PerpsPosition,
  PerpsPriceUpdate,
  PerpsProviderId,
} from '../types/records';
import { ensureError } from '../utils/errors';

export type ActiveProviders = readonly (readonly [PerpsProviderId, PerpsProvider])[];

type Joined<Value> = PerpsAccountSelection & { providers: ActiveProviders; callback: (value: Value) => void };
type Stream = 'subscribeToPositions' | 'subscribeToOrders' | 'subscribeToAccount' | 'subscribeToOrderFills';

/** Joins the same feed of several providers. Each record carries its provider's id. */
export class SubscriptionMultiplexer {
  readonly #logger: PerpsPlatformDependencies['logger'] | undefined;
  readonly #prices = new Map<string, Map<PerpsProviderId, PerpsPriceUpdate>>();
  /**
   * How many price subscriptions want a symbol. With two on ETH the count is 2; when one ends it
   * is 1 and the cached prices stay, and when the other ends both entries go.
   */
  readonly #watched = new Map<string, number>();
  /** The last values of each subscription, by provider. Sharing them would mix the positions of different accounts. */
  readonly #latest = new Set<Map<PerpsProviderId, unknown>>();

  constructor(logger?: PerpsPlatformDependencies['logger']) {
    this.#logger = logger;
  }

  /** "merge" reports the prices of all providers, "best" only the one with the smallest spread. */
  subscribeToPrices({
    providers,
    symbols,
    callback,
    aggregationMode = 'merge',
    ...params
  }: PerpsPricesParams & {
    providers: ActiveProviders;
    callback: (updates: PerpsPriceUpdate[]) => void;
    aggregationMode?: 'merge' | 'best';
  }): Unsubscribe {
    // Counted before any provider is called, because a failed subscription also runs `forget`,
    // which takes the same counts off again.
    for (const symbol of symbols) this.#watched.set(symbol, (this.#watched.get(symbol) ?? 0) + 1);
    // A caller may end its subscription twice. Without `once` the second call would lower the
    // count that another subscription still relies on.
    const forget = once(() => {
      for (const symbol of symbols) {
        const left = (this.#watched.get(symbol) ?? 1) - 1;
        if (left > 0) this.#watched.set(symbol, left);
        else {
          this.#watched.delete(symbol);
          this.#prices.delete(symbol);
        }
      }
    });
    // Reports all symbols of the subscription, in the order asked for, even when an update touched
    // only one. A symbol without prices yet adds nothing.
    const tell = () => {
      const known = symbols.map((symbol) => [...(this.#prices.get(symbol)?.values() ?? [])]);
      callback(known.flatMap((updates) => (aggregationMode === 'merge' ? updates : pickBest(updates))));
    };
    return this.#subscribe('subscribeToPrices', providers, forget, ([providerId, provider]) =>
      provider.subscribeToPrices({
        ...params,
        symbols,
        callback: (updates) => {
          for (const update of updates) {
            const bySymbol = this.#prices.get(update.symbol) ?? new Map();
            this.#prices.set(update.symbol, bySymbol.set(providerId, { ...update, providerId }));
          }
          tell();
        },
      }),
    );
  }

  subscribeToPositions(params: Joined<PerpsPosition[]>): Unsubscribe {
    return this.#join('subscribeToPositions', params, (provider, own) => provider.subscribeToPositions(own));
  }

  subscribeToOrders(params: Joined<PerpsOrder[]>): Unsubscribe {
    return this.#join('subscribeToOrders', params, (provider, own) => provider.subscribeToOrders(own));
  }

  /** Reports the accounts of all providers that have one. */
  subscribeToAccount(params: Joined<PerpsAccountState[]>): Unsubscribe {
    // A missing account becomes an empty list, which takes the provider's earlier account out of
    // the next report.
    return this.#join('subscribeToAccount', params, (provider, { callback, ...own }) =>
      provider.subscribeToAccount({ ...own, callback: (account) => callback(account ? [account] : []) }),
    );
  }

  subscribeToOrderFills({
    providers,
    callback,
    ...params
  }: PerpsAccountSelection & {
    providers: ActiveProviders;
    callback: (fills: PerpsOrderFill[], isSnapshot?: boolean) => void;
  }): Unsubscribe {
    return this.#subscribe(
      'subscribeToOrderFills',
      providers,
      () => {},
      ([providerId, provider]) =>
        provider.subscribeToOrderFills({
          ...params,
          // `isSnapshot` covers this provider's fills only, so a snapshot from one provider says
          // nothing about the fills of another.
          callback: (fills, isSnapshot) => callback(tag(fills, providerId), isSnapshot),
        }),
    );
  }

  clearCache(): void {
    this.#prices.clear();
    // The maps are emptied, not replaced, because running subscriptions hold on to them and fill
    // them again with the next updates. Nothing is reported here.
    for (const latest of this.#latest) latest.clear();
  }

  getCachedPrice(symbol: string, providerId: PerpsProviderId): PerpsPriceUpdate | undefined {
    return this.#prices.get(symbol)?.get(providerId);
  }

  getAllCachedPricesForSymbol(symbol: string): ReadonlyMap<PerpsProviderId, PerpsPriceUpdate> | undefined {
    return this.#prices.get(symbol);
  }

  #join<Item extends object>(
    method: Stream,
    { providers, callback, ...params }: Joined<Item[]>,
    subscribe: (
      provider: PerpsProvider,
      params: PerpsAccountSelection & { callback: (items: Item[]) => void },
    ) => Unsubscribe,
  ): Unsubscribe {
    const latest = new Map<PerpsProviderId, Item[]>();
    this.#latest.add(latest);
    // Joins in the order of `providers`, not of arrival. A provider that has not reported yet adds
    // nothing, so the first reports can be partial.
    const tell = () => callback(providers.flatMap(([providerId]) => latest.get(providerId) ?? []));
    return this.#subscribe(
      method,
      providers,
      () => void this.#latest.delete(latest),
      ([providerId, provider]) =>
        subscribe(provider, {
          ...params,
          callback: (items) => {
            latest.set(providerId, tag(items, providerId));
            tell();
          },
        }),
    );
  }

  /** Subscribes to all providers or none: when one fails, the other subscriptions are ended. */
  #subscribe(
    method: Stream | 'subscribeToPrices',
    providers: ActiveProviders,
    forget: () => void,
    subscribe: (entry: ActiveProviders[number]) => Unsubscribe,
  ): Unsubscribe {
    const subscribed: Unsubscribe[] = [];
    const leave = () => {
      // `splice(0)` empties the list, so a second call does not end a subscription twice.
      for (const end of subscribed.splice(0)) end();
      forget();
    };
    for (const entry of providers) {
      try {
        subscribed.push(subscribe(entry));
      } catch (error) {
        const tags = { feature: PERPS_CONSTANTS.FeatureName, provider: entry[0], method };
        // The count is read before `leave`, which empties the list.
        const context = { name: 'SubscriptionMultiplexer', data: { subscribedCount: subscribed.length } };
        this.#logger?.error(ensureError(error, `SubscriptionMultiplexer.${method}`), { tags, context });
        leave();
        throw error;
      }
    }
    return leave;
  }
}

function once(act: () => void): () => void {
  let isDone = false;
  return () => {
    if (!isDone) act();
    isDone = true;
  };
}

/**
 * Copies each record, so the provider's own objects stay as they are; an id already in the record
 * is replaced.
 */
export const tag = <Item extends object>(items: readonly Item[], providerId: PerpsProviderId) =>
  items.map((item) => ({ ...item, providerId }));

function pickBest(updates: readonly PerpsPriceUpdate[]): PerpsPriceUpdate[] {
  // A price without a spread counts as infinitely wide, so it loses to one that has a spread.
  // Spreads are compared as numbers: as text, '10' would come before '9'.
  const spreadOf = ({ spread }: PerpsPriceUpdate) => Number(spread ?? Number.POSITIVE_INFINITY);
  return [...updates].sort((one, other) => (spreadOf(one) < spreadOf(other) ? -1 : 1)).slice(0, 1);
}
