/*
 * Reads and changes the perps preferences kept in the host's state, where most records are split
 * by testnet and mainnet. Changes go through `host.update`, whose callback edits the state it
 * receives, and the getters read `host.state` again on each call, so they follow a network switch.
 * Leverage, the pending form and the order book grouping of a symbol share one record, which
 * `#change` merges so that saving one keeps the others. The watchlist is also copied to remote
 * user storage after a local change.
 */
import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, PerpsAnalyticsEvent } from '../constants/eventNames';
import { MARKET_SORTING_CONFIG, MAX_SLIPPAGE_BOUNDS, PERPS_CONSTANTS } from '../constants/perpsConfig';
import { ensureError } from '../utils/errors';
import type { PerpsHost } from './host';
import {
  getDefaultPerpsControllerState,
  getPerpsNetwork,
  type PerpsControllerState,
  type PerpsMarketFilterPreferences,
  type PerpsPaymentToken,
  type PerpsTradeConfiguration,
  selectOrderBookGrouping,
} from './state';

/**
 * Five minutes. A pending configuration saved at 1,000 is still returned at 301,000, and is
 * dropped from 301,001 on.
 */
const PENDING_CONFIG_LIFETIME_MS = 300_000;

/** The user's choices on the perps screens, for the selected network. */
export class PerpsPreferences {
  readonly #host: PerpsHost;

  constructor(host: PerpsHost) {
    this.#host = host;
  }

  get #network() {
    return getPerpsNetwork(this.#host.state);
  }

  /**
   * `data` is spread last, so a caller's field named `network` or `timestamp` takes the place of
   * the one set here.
   */
  #log(message: string, data: object = {}): void {
    const timestamp = new Date().toISOString();
    this.#host.infrastructure.debugLogger.log(`PerpsController: ${message}`, {
      network: this.#network,
      timestamp,
      ...data,
    });
  }

  markTutorialCompleted(): void {
    this.#log('Marking tutorial as completed');
    this.#host.update((state) => {
      // The network comes from the state being updated, so the flag and the network it is filed
      // under belong to the same state.
      state.isFirstTimeUser[getPerpsNetwork(state)] = false;
    });
  }

  markFirstOrderCompleted(): void {
    this.#log('Marking first order completed');
    this.#host.update((state) => {
      state.hasPlacedFirstOrder[getPerpsNetwork(state)] = true;
    });
  }

  resetFirstTimeUserState(): void {
    this.#log('Resetting first-time user state', { previous: this.#host.state.isFirstTimeUser });
    const { isFirstTimeUser, hasPlacedFirstOrder } = getDefaultPerpsControllerState();
    // Replaces both records whole, so the flags of testnet and mainnet are reset together, unlike
    // the two methods above, which touch one network.
    this.#host.update((state) => Object.assign(state, { isFirstTimeUser, hasPlacedFirstOrder }));
  }

  getTradeConfiguration(symbol: string): { leverage: number } | undefined {
    const leverage = this.#configurationOf(symbol)?.leverage;
    // A symbol can have a record without leverage, for example when just its grouping was saved. A
    // leverage of 0 also counts as none.
    if (!leverage) return undefined;
    this.#log('Retrieved trade config', { symbol, leverage });
    return { leverage };
  }

  saveTradeConfiguration(symbol: string, leverage: number): void {
    this.#log('Saving trade configuration', { symbol, leverage });
    this.#change(symbol, { leverage });
  }

  savePendingTradeConfiguration(symbol: string, values: Record<string, unknown>): void {
    this.#log('Saving pending trade configuration', { symbol });
    // The new values replace an earlier pending configuration instead of merging with it. The
    // timestamp comes last, so a `timestamp` among the values can't change the age that is checked
    // on reading.
    this.#change(symbol, { pendingConfig: { ...values, timestamp: Date.now() } });
  }

  getPendingTradeConfiguration(symbol: string): Record<string, unknown> | undefined {
    const pending = this.#configurationOf(symbol)?.pendingConfig;
    if (!pending) return undefined;
    // The timestamp is for the age check alone and is kept out of what the caller gets.
    const { timestamp, ...values } = pending;
    const age = Date.now() - timestamp;
    if (age > PENDING_CONFIG_LIFETIME_MS) {
      this.#log('Pending trade config expired', { symbol, age, timestamp });
      // Reading an expired entry also removes it, so this getter can update the state.
      this.#change(symbol, { pendingConfig: undefined });
      return undefined;
    }
    this.#log('Retrieved pending trade config', { symbol });
    return values;
  }

  clearPendingTradeConfiguration(symbol: string): void {
    this.#log('Clearing pending trade configuration', { symbol });
    // Without this check, clearing a symbol that has no record would create an empty one through
    // `#change`.
    if (this.#configurationOf(symbol)?.pendingConfig) this.#change(symbol, { pendingConfig: undefined });
  }

  getOrderBookGrouping(symbol: string): number | undefined {
    const grouping = selectOrderBookGrouping(this.#host.state, symbol);
    if (grouping !== undefined) this.#log('Retrieved order book grouping', { symbol, grouping });
    return grouping;
  }

  saveOrderBookGrouping(symbol: string, orderBookGrouping: number): void {
    this.#log('Saving order book grouping', { symbol, grouping: orderBookGrouping });
    this.#change(symbol, { orderBookGrouping });
  }

  #configurationOf(symbol: string): PerpsTradeConfiguration | undefined {
    return this.#host.state.tradeConfigurations[this.#network]?.[symbol];
  }

  /** An undefined value removes its field. */
  #change(
    symbol: string,
    changes: { [Field in keyof PerpsTradeConfiguration]?: PerpsTradeConfiguration[Field] | undefined },
  ) {
    this.#host.update(({ tradeConfigurations, isTestnet }) => {
      const network = getPerpsNetwork({ isTestnet });
      // Later fields win, and an undefined one has to override the stored value before the filter
      // drops it: `{ leverage: 5, pendingConfig }` changed with `{ pendingConfig: undefined }`
      // becomes `{ leverage: 5 }`.
      const merged = { ...tradeConfigurations[network]?.[symbol], ...changes };
      const fields = Object.entries(merged).filter(([, value]) => value !== undefined);
      tradeConfigurations[network] = { ...tradeConfigurations[network], [symbol]: Object.fromEntries(fields) };
    });
  }

  getMarketFilterPreferences(): PerpsMarketFilterPreferences {
    const stored = this.#host.state.marketFilterPreferences;
    // The stored value can be an object, which is returned as it is, or a string, which is
    // converted below on each read without being written back.
    if (stored && typeof stored !== 'string') return stored;
    const { DefaultDirection, DefaultSortOptionId } = MARKET_SORTING_CONFIG;
    // 'priceChange-asc' gives the option 'priceChange' and the direction 'asc'. Another string
    // doesn't match, so it is used whole as the option id with the default direction.
    const [, priceChange, direction] = /^(priceChange)-(asc|desc)$/.exec(stored) ?? [];
    if (priceChange) return { optionId: priceChange, direction: direction === 'asc' ? 'asc' : 'desc' };
    return { optionId: stored || DefaultSortOptionId, direction: DefaultDirection };
  }

  saveMarketFilterPreferences(optionId: string, direction: PerpsMarketFilterPreferences['direction']): void {
    this.#log('Saving market filter preferences', { optionId, direction });
    this.#host.update((state) => {
      state.marketFilterPreferences = { optionId, direction };
    });
  }

  setMaxSlippage(bps: number): void {
    // NaN and the infinities leave the stored slippage as it was.
    if (!Number.isFinite(bps)) return;
    const { MinBps, MaxBps, StepBps } = MAX_SLIPPAGE_BOUNDS;
    // Clamping comes before rounding, so the result stays within the bounds as long as both bounds
    // are multiples of the step. With a step of 10, for example, 47 is stored as 50.
    const clamped = Math.min(Math.max(bps, MinBps), MaxBps);
    this.#host.update((state) => {
      state.maxSlippageBps = Math.round(clamped / StepBps) * StepBps;
    });
  }

  setSelectedPaymentToken(token: PerpsPaymentToken | null): void {
    // The perps balance is stored as null, the same as no choice, so readers have one value to
    // test for.
    const chosen = token && !isPerpsBalance(token) ? token : null;
    const [initial, next] = [labelOf(this.#host.state.selectedPaymentToken), labelOf(chosen)];
    // The labels are compared, not the tokens. Changing between two tokens with the same symbol on
    // different chains sends no event, but the update below still stores the new one.
    if (initial !== next) {
      this.#host.infrastructure.metrics.trackPerpsEvent(PerpsAnalyticsEvent.UiInteraction, {
        [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: PERPS_EVENT_VALUE.INTERACTION_TYPE.PAYMENT_METHOD_CHANGED,
        [PERPS_EVENT_PROPERTY.INITIAL_PAYMENT_METHOD]: initial,
        [PERPS_EVENT_PROPERTY.NEW_PAYMENT_METHOD]: next,
      });
    }
    this.#host.update((state) => {
      // Copies just these fields, so anything else on the caller's object stays out of the state.
      // A null `chosen` is stored as null.
      state.selectedPaymentToken = chosen && {
        ...(chosen.description && { description: chosen.description }),
        address: chosen.address,
        chainId: chosen.chainId,
        symbol: chosen.symbol,
      };
    });
  }

  recordMarketViewed(symbol: string): void {
    this.#host.update(({ recentlyViewedMarkets, isTestnet }) => {
      const network = getPerpsNetwork({ isTestnet });
      // Dropping the earlier entry first keeps a symbol from appearing twice: viewing C with A, B,
      // C stored gives C, A, B. The cut below then removes the oldest views.
      const others = (recentlyViewedMarkets[network] ?? []).filter((entry) => entry.symbol !== symbol);
      const entries = [{ symbol, viewedAt: Date.now() }, ...others];
      recentlyViewedMarkets[network] = entries.slice(0, PERPS_CONSTANTS.RecentlyViewedMarketsLimit);
    });
  }

  getRecentlyViewedMarkets(): string[] {
    const { RecentlyViewedMarketsLimit, RecentlyViewedMarketsTtlMs } = PERPS_CONSTANTS;
    const since = Date.now() - RecentlyViewedMarketsTtlMs;
    // Expired entries are skipped here but stay in the state until newer views push them out.
    return (this.#host.state.recentlyViewedMarkets[this.#network] ?? [])
      .filter(({ viewedAt }) => viewedAt > since)
      .slice(0, RecentlyViewedMarketsLimit)
      .map(({ symbol }) => symbol);
  }

  getWatchlistMarkets(): string[] {
    return this.#host.state.watchlistMarkets[this.#network] ?? [];
  }

  /** Adds or removes the market. Returns whether it is on the list now; a full list accepts no more. */
  toggleWatchlistMarket(symbol: string): boolean {
    // Read once, so that the list, the update and the remote copy all concern the same network.
    const network = this.#network;
    const list = this.getWatchlistMarkets();
    const isWatched = list.includes(symbol);
    // The limit stops additions alone; a market can still be removed from a full list.
    if (!isWatched && list.length >= PERPS_CONSTANTS.WatchlistMarketsLimit) return false;
    this.#host.update((state) => {
      state.watchlistMarkets[network] = isWatched ? list.filter((one) => one !== symbol) : [...list, symbol];
    });
    // Not awaited: the caller gets the local result at once, and a failed sync neither rejects nor
    // undoes the change.
    this.persistWatchlistToRemote(network).catch((error) => {
      // The watchlist stays on this device, for example when the user has no profile.
      this.#log('Watchlist not synced', { error: ensureError(error).message });
    });
    return !isWatched;
  }

  isWatchlistMarket(symbol: string): boolean {
    return this.getWatchlistMarkets().includes(symbol);
  }

  async persistWatchlistToRemote(network: 'testnet' | 'mainnet'): Promise<void> {
    const { messenger, state } = this.#host;
    const exchangeKey = state.activeProvider;
    if (exchangeKey === 'aggregated') {
      this.#log('Skipping AUS watchlist sync — provider not mapped', { activeProvider: exchangeKey });
      return;
    }
    // Set inside the callback, so it also tells afterwards whether there was a document to change.
    // A count of 0 is a real write of an empty list, hence the comparison with undefined below.
    let count: number | undefined;
    // Other code writes this document too, so reading and writing happen in one step.
    await messenger.call('AuthenticatedUserStorageService:changeNotificationPreferences', (preferences) => {
      if (!preferences) return undefined;
      const none = () => ({ testnet: [], mainnet: [] });
      const watchlists = preferences.perps?.watchlistMarkets ?? { hyperliquid: none(), myx: none() };
      // Read when the callback runs, not when the sync was requested, so after several quick
      // toggles the latest list is sent.
      const list = this.#host.state.watchlistMarkets[network];
      count = list.length;
      // The spreads fill in a missing network, keep the stored one and replace just the list
      // given. With ETH stored for testnet and BTC now watched on mainnet, the result holds both,
      // and the other exchange's lists are unchanged.
      const changed = { ...watchlists, [exchangeKey]: { ...none(), ...watchlists[exchangeKey], [network]: list } };
      return { ...preferences, perps: { ...preferences.perps, watchlistMarkets: changed } };
    });
    if (count === undefined) {
      this.#log('Skipping AUS watchlist write — preferences blob not yet initialised', { exchangeKey, network });
    } else {
      this.#log('Watchlist synced to AUS', { exchangeKey, network, count });
    }
  }

  setPerpsMode(mode: PerpsControllerState['mode']): void {
    this.#host.update((state) => {
      state.mode = mode;
    });
  }

  setProLayoutPreferences(changes: Partial<PerpsControllerState['proLayoutPreferences']>): void {
    this.#host.update((state) => {
      // A shallow merge: preferences not named in `changes` keep their values.
      Object.assign(state.proLayoutPreferences, changes);
    });
  }
}

const isPerpsBalance = ({ description }: PerpsPaymentToken): boolean =>
  description === PERPS_CONSTANTS.PerpsBalanceTokenDescription;

/**
 * No token and the perps balance share a label, so going from one to the other doesn't count as a
 * change of payment method.
 */
const labelOf = (token: PerpsPaymentToken | null): string =>
  !token || isPerpsBalance(token) ? 'perps_balance' : token.symbol || 'unknown';
