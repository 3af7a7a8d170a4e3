/*
 * Answers requests for market reports and news from the controller's state while the stored answer
 * is recent, and otherwise asks the digest service. Both fetch methods check the state first and
 * then go through `#once`, which lets simultaneous callers share one request and stores its answer
 * before the callers get it. The map of running requests also marks a period between two
 * clearings: `clearState` replaces it, and an answer is stored only if the map is still the one
 * its request started with.
 */
import {
  type ActionsOf,
  BaseController,
  type ControllerGetStateAction,
  type ControllerStateChangeEvent,
  isYoungerThan,
  type Messenger,
  type StateMetadata,
} from '@nembra/controller-host';
import type { AiDigestService } from './AiDigestService';
import type { MarketInsightsReport, TrendItem } from './schemas';

export const aiDigestControllerName = 'AiDigestController';

/** Reports are updated a few times a day. */
export const CACHE_DURATION_MS = 10 * 60_000;
/**
 * Counts reports only, entries with a `null` report included; the news list is stored apart.
 */
export const MAX_CACHE_ENTRIES = 50;

export const AiDigestControllerErrorMessage = {
  NO_ASSET_ID: 'An asset id is needed to look for market insights',
} as const;

export type AiDigestControllerState = {
  /** Reports by asset id; `null` if there is none. */
  marketInsights: Record<string, { fetchedAt: number; report: MarketInsightsReport | null }>;
  trends: { fetchedAt: number; items: TrendItem[] } | null;
};

export type AiDigestControllerMethods = {
  /** The generated report about an asset's market, if there is one. */
  fetchMarketInsights(assetId: string): Promise<MarketInsightsReport | undefined>;
  /** Market news, the newest first. `isFresh` skips the cache. */
  fetchTrends(options?: { isFresh?: boolean }): Promise<readonly TrendItem[]>;
};

export type AiDigestControllerActions =
  | ControllerGetStateAction<typeof aiDigestControllerName, AiDigestControllerState>
  | ActionsOf<typeof aiDigestControllerName, AiDigestControllerMethods>;
export type AiDigestControllerEvents = ControllerStateChangeEvent<
  typeof aiDigestControllerName,
  AiDigestControllerState
>;
export type AiDigestControllerMessenger = Messenger<
  typeof aiDigestControllerName,
  AiDigestControllerActions,
  AiDigestControllerEvents
>;

export type AiDigestControllerOptions = {
  messenger: AiDigestControllerMessenger;
  state?: Partial<AiDigestControllerState>;
  digestService: Pick<AiDigestService, 'fetchMarketInsights' | 'fetchTrends'>;
};

// The assets that users read about hint at their holdings, so keep them out of logs.
const kept = { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false };
const metadata: StateMetadata<AiDigestControllerState> = { marketInsights: kept, trends: kept };

export const getDefaultAiDigestControllerState = (): AiDigestControllerState => ({ marketInsights: {}, trends: null });

/** Loads and caches generated market news and reports. */
export class AiDigestController
  extends BaseController<typeof aiDigestControllerName, AiDigestControllerState, AiDigestControllerMessenger>
  implements AiDigestControllerMethods
{
  readonly #service: AiDigestControllerOptions['digestService'];
  /** Running requests, shared by simultaneous callers. */
  #underWay = new Map<string, Promise<unknown>>();

  constructor({ messenger, state, digestService }: AiDigestControllerOptions) {
    // The merge is shallow: a restored `marketInsights` replaces the default as a whole, and a
    // missing property gets its default.
    super({
      name: aiDigestControllerName,
      metadata,
      messenger,
      state: { ...getDefaultAiDigestControllerState(), ...state },
    });
    this.#service = digestService;
    messenger.registerMethodActionHandlers(this, ['fetchMarketInsights', 'fetchTrends']);
  }

  async fetchMarketInsights(assetId: string): Promise<MarketInsightsReport | undefined> {
    if (!assetId) throw new Error(AiDigestControllerErrorMessage.NO_ASSET_ID);
    // Look at own properties only: an id such as `constructor` would otherwise find a member that
    // plain objects inherit.
    const cached = Object.hasOwn(this.state.marketInsights, assetId) ? this.state.marketInsights[assetId] : undefined;
    // A stored `null` also counts as an answer, so an asset without a report isn't requested again
    // until the entry expires.
    if (cached && isYoungerThan(CACHE_DURATION_MS, cached.fetchedAt)) return cached.report ?? undefined;
    return this.#once(assetId, {
      request: () => this.#service.fetchMarketInsights(assetId),
      keep: (state, report) => {
        // Take out the asset's earlier entry: `Object.fromEntries` lets the last duplicate win, so
        // the old report would replace the new one.
        const others = Object.entries(state.marketInsights).filter(([id]) => id !== assetId);
        const newest = others.sort(([, one], [, other]) => other.fetchedAt - one.fetchedAt);
        // The new entry plus the 49 newest others make at most 50. With 50 other assets stored,
        // the one fetched longest ago is dropped.
        state.marketInsights = Object.fromEntries([
          [assetId, { fetchedAt: Date.now(), report: report ?? null }],
          ...newest.slice(0, MAX_CACHE_ENTRIES - 1),
        ]);
      },
    });
  }

  async fetchTrends({ isFresh = false }: { isFresh?: boolean } = {}): Promise<readonly TrendItem[]> {
    const { trends } = this.state;
    // `isFresh` passes over the stored items only; the call still joins a news request that is
    // already running.
    if (!isFresh && trends && isYoungerThan(CACHE_DURATION_MS, trends.fetchedAt)) return trends.items;
    return this.#once('', {
      request: async () => {
        const items = await this.#service.fetchTrends();
        // Sort within the request, so that the callers and the state get the same order: times 100
        // and 200 become 200, 100.
        return items.sort((one, other) => other.publishedAt - one.publishedAt);
      },
      keep: (state, items) => {
        state.trends = { fetchedAt: Date.now(), items };
      },
    });
  }

  /** Clears all cached reports and news. */
  clearState(): void {
    // Answers to earlier requests belong to the former user: ignore them.
    this.#underWay = new Map();
    this.update(() => getDefaultAiDigestControllerState());
  }

  /**
   * Runs `request` unless one with the same key is running. A failure reaches all callers that
   * share the request and isn't stored, so the next call asks again.
   */
  #once<Result>(
    key: string,
    { request, keep }: { request: () => Promise<Result>; keep: (state: AiDigestControllerState, read: Result) => void },
  ): Promise<Result> {
    // Hold on to this map: after a clearing, the comparison and the deletion below must concern
    // the old map, not a newer request with the same key.
    const requests = this.#underWay;
    const underWay = requests.get(key);
    // The cast relies on each key standing for one type of result.
    if (underWay) return underWay as Promise<Result>;
    const result = request()
      .then((read) => {
        if (this.#underWay === requests) {
          this.update((state) => {
            keep(state, read);
          });
        }
        return read;
      })
      .finally(() => requests.delete(key));
    // `finally` runs its callback asynchronously, so the entry is added before it can be deleted,
    // even if the answer is there at once.
    requests.set(key, result);
    return result;
  }
}
