/*
 * Turns the drafts of a swap, bridge or batch sell into quotes in the controller's state.
 * `updateBridgeQuoteRequestParams` clears old results, stores a draft, completes valid requests
 * with data from the chain and starts polling; each poll then runs `executePoll`, which streams
 * quotes for one request or fetches them for several. Every wait can be overtaken by a newer
 * request or a stop, so code that resumes checks an abort signal or the update count before it
 * writes to the state. Prices and the rent exemption are loaded beside the quotes.
 */
import {
  type FetchFunction,
  fetchAndRead,
  fetchJson,
  IntervalPollingBase,
  type StateMetadata,
  type TraceFunction,
  traceFallback,
} from '@nembra/controller-host';
import {
  formatChainIdToCaip,
  formatChainIdToHex,
  type Hex,
  type InternalAccount,
  isNonEvmChainId,
  toErrorMessage,
} from '@nembra/primitives';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { fetchAssetPrices, fetchBatchSellTrades, fetchBridgeQuotes } from './api/client';
import { fetchBridgeQuoteStream } from './api/stream';
import { isEthUsdt } from './api/usdt';
import { appendFeesToQuotes, type GetLayer1GasFee } from './appendFeesToQuotes';
import { fetchAllowance, hasSufficientBalance } from './balances';
import { isCrossChain, isSolanaChainId } from './chains';
import { TraceName, UnifiedSwapBridgeEventName } from './constants';
import { AbortReason, FeatureId, RequestStatus } from './enums';
import { getBridgeFeatureFlags } from './featureFlags';
import { DEFAULT_RENT_EXEMPTION_IN_LAMPORTS, getMinimumBalanceForRentExemptionInLamports } from './moxels';
import { getAssetIdsForToken, toExchangeRates } from './quotes/amounts';
import { QuoteMismatchError } from './quotes/checkQuote';
import { sortQuotes } from './quotes/defaults';
import type { QuoteResponse } from './quotes/types';
import type { BatchSellTradesRequest } from './requests';
import type {
  BridgeControllerMessenger,
  BridgeControllerState,
  BridgeQuoteRequest,
  DraftQuoteRequest,
  InputPrimaryDenomination,
  QuoteRequestContext,
} from './types';
import { isValidBatchSellQuoteRequest, isValidQuoteRequest } from './validation';

const name = 'BridgeController';

/**
 * The empty draft that stands for a row without input.
 */
const DEFAULT_QUOTE_REQUEST: DraftQuoteRequest = {};

export const DEFAULT_BRIDGE_CONTROLLER_STATE: BridgeControllerState = {
  quoteRequest: [DEFAULT_QUOTE_REQUEST],
  quotes: [],
  quotesInitialLoadTime: null,
  quotesLastFetched: null,
  quotesLoadingStatus: null,
  quoteFetchError: null,
  quotesRefreshCount: 0,
  assetExchangeRates: {},
  minimumBalanceForRentExemptionInLamports: DEFAULT_RENT_EXEMPTION_IN_LAMPORTS,
  tokenWarnings: [],
  tokenSecurityTypeDestination: null,
  quoteStreamComplete: null,
  batchSellTrades: null,
  batchSellTradesLoadingStatus: null,
};
/**
 * Everything that `resetState` clears in any case. `inputPrimaryDenomination` has no default
 * above, so it is not in here and survives a reset.
 */
const { quoteRequest: _, ...NO_RESULTS } = DEFAULT_BRIDGE_CONTROLLER_STATE;

/**
 * One object serves all properties, so a flag changed here changes for each of them.
 */
const shown = { persist: false, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<BridgeControllerState> = {
  quoteRequest: shown,
  quotes: shown,
  quotesInitialLoadTime: shown,
  quotesLastFetched: shown,
  quotesLoadingStatus: shown,
  quoteFetchError: shown,
  quotesRefreshCount: shown,
  assetExchangeRates: shown,
  minimumBalanceForRentExemptionInLamports: shown,
  tokenWarnings: shown,
  tokenSecurityTypeDestination: shown,
  quoteStreamComplete: shown,
  batchSellTrades: shown,
  batchSellTradesLoadingStatus: shown,
  inputPrimaryDenomination: shown,
};

export type BridgeControllerOptions = {
  messenger: BridgeControllerMessenger;
  state?: Partial<BridgeControllerState>;
  clientId: string;
  clientVersion?: string;
  fetch: FetchFunction;
  /** Like `fetch`, but the body can be read while it arrives. */
  fetchStream: FetchFunction;
  getLayer1GasFee: GetLayer1GasFee;
  bridgeApiBaseUrl: string;
  pricesApiBaseUrl: string;
  /** The contracts that the account may have approved. */
  getSpenders(chainId: Hex): readonly string[];
  trackEvent(eventName: string, properties: Record<string, unknown>): void;
  trace?: TraceFunction;
};

/**
 * A poll works on this snapshot of completed requests and not on the drafts in the state.
 */
type QuoteInput = { quoteRequests: BridgeQuoteRequest[]; context: QuoteRequestContext };

/** Holds the request for a swap or bridge, and refreshes its quotes while a screen shows them. */
export class BridgeController extends IntervalPollingBase<
  typeof name,
  BridgeControllerState,
  BridgeControllerMessenger,
  QuoteInput
> {
  readonly #options: BridgeControllerOptions;
  /**
   * Belongs to the latest poll. `executePoll` replaces it, and `stopPollingForQuotes` aborts it.
   */
  #quoteAbort: AbortController | undefined;
  /**
   * Separate from the quotes' controller, so that new trades can be requested without cancelling a
   * poll.
   */
  #batchSellAbort: AbortController | undefined;
  /** Counts changes of the request, so that an older update can stop after a wait. */
  #updateCount = 0;
  /**
   * When the last valid set of requests came in. Load times are measured from here.
   */
  #requestTime: number | undefined;
  /**
   * The last location that an event named. It is added to later events and survives `resetState`.
   */
  #location: string | undefined;

  constructor(options: BridgeControllerOptions) {
    const { messenger, state } = options;
    super({ name, metadata, messenger, state: { ...DEFAULT_BRIDGE_CONTROLLER_STATE, ...state } });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, ['stopPollingForQuotes', 'trackUnifiedSwapBridgeEvent']);
  }

  /** Sets the request at `index` of `count` requests, and fetches quotes once all of them are complete. */
  async updateBridgeQuoteRequestParams(
    params: DraftQuoteRequest,
    context: QuoteRequestContext,
    index = 0,
    count = 1,
  ): Promise<void> {
    // Ignore a row that no longer exists, such as index 2 when the count is 2.
    if (index >= count) return;
    // Compare before the reset, which empties this row: afterwards every input would look changed.
    this.#trackInputChange(params, context.feature_id, index);
    this.resetState(AbortReason.QuoteRequestUpdated, index);
    // Read the number after `resetState`, which increases it by way of `stopPollingForQuotes`.
    // Read earlier, it would never match below.
    const updateNumber = this.#updateCount;
    this.update((state) => {
      // Rows from `count` on are dropped. With three rows, index 0 and a count of 2, the result is
      // the new row and the old second one.
      const { quoteRequest } = state;
      state.quoteRequest = [
        ...quoteRequest.slice(0, index),
        { ...DEFAULT_QUOTE_REQUEST, ...params },
        ...quoteRequest.slice(index + 1, count),
      ];
      state.tokenSecurityTypeDestination = context.token_security_type_destination ?? null;
    });
    const requests = this.state.quoteRequest;
    // An incomplete draft stays in the state, but polling remains stopped and the results remain
    // empty until a later update completes all rows.
    if (!isValidQuoteRequest(params) || !isValidBatchSellQuoteRequest(requests)) return;
    // Start the clock before the chain is read, so that the load time includes that wait.
    this.#requestTime = Date.now();
    // Complete all requests: this update has cancelled that of an earlier row.
    const quoteRequests = await Promise.all(
      (requests as BridgeQuoteRequest[]).map((request) => this.#completeRequest(request)),
    );
    // A newer update or a stop came during the wait. Going on would restore old requests and
    // restart polling.
    if (updateNumber !== this.#updateCount) return;
    this.update((state) => {
      state.quoteRequest = quoteRequests;
    });
    this.setChainIntervalLength();
    this.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.QuotesRequested, context);
    this.startPolling({ quoteRequests, context });
  }

  /**
   * Fetches the quotes of one request without writing them to the state. Polls use it for batch
   * sells and as the fallback for streams. A failed request rejects, and the caller has to deal
   * with it.
   */
  async fetchQuotes(
    request: BridgeQuoteRequest,
    featureId?: FeatureId,
    abortSignal: AbortSignal | null = null,
  ): Promise<QuoteResponse[]> {
    const jwt = await this.#getToken();
    // Check the allowance again, because it can have changed since the request was completed. The
    // stream uses the stored answer instead.
    const prepared = this.#withOverrides(request, featureId, await this.#needsApprovalReset(request));
    const { clientId, clientVersion, bridgeApiBaseUrl, getLayer1GasFee, messenger } = this.#options;
    const { quotes, validationFailures } = await fetchBridgeQuotes(
      prepared,
      abortSignal,
      clientId,
      jwt,
      this.#getJson,
      bridgeApiBaseUrl,
      featureId,
      clientVersion,
    );
    this.#reportValidationFailures(validationFailures, featureId);
    // Fees are calculated for one source chain per call. If the quotes name two different chains,
    // or none, they are returned without added fees.
    const sourceChains = new Set(quotes.map(({ quote }) => quote.srcChainId).filter(Boolean));
    const [chain] = sourceChains;
    const withFees =
      chain !== undefined && sourceChains.size === 1
        ? await appendFeesToQuotes(
            formatChainIdToCaip(chain),
            quotes,
            messenger,
            getLayer1GasFee,
            this.#getAccount(request),
          )
        : quotes;
    return sortQuotes(withFees, featureId);
  }

  /** Requests the transactions that send the chosen quotes of a batch sell without coins for gas. */
  async updateBatchSellTrades(
    rows: readonly QuoteResponse[],
    details: Omit<BatchSellTradesRequest, 'quotes'>,
  ): Promise<void> {
    // The latest call wins: cancel the request of an earlier selection.
    this.#batchSellAbort?.abort(AbortReason.GaslessTxBatchFetched);
    this.#batchSellAbort = new AbortController();
    // Keep this call's own signal. The field can already hold the controller of a newer call when
    // an answer arrives.
    const { signal } = this.#batchSellAbort;
    this.update((state) => {
      state.batchSellTradesLoadingStatus = RequestStatus.LOADING;
    });
    const { clientId, clientVersion, bridgeApiBaseUrl } = this.#options;
    try {
      const jwt = await this.#getToken();
      const trades = await fetchBatchSellTrades(
        rows,
        details,
        signal,
        clientId,
        jwt,
        this.#getResponse,
        bridgeApiBaseUrl,
        clientVersion,
      );
      if (signal.aborted) return;
      // The service must not choose this way of paying for gas unless the request allowed it. The
      // error is caught below and becomes the error status.
      if (trades.gasIncluded7702 && !details.gasIncluded7702) throw new QuoteMismatchError('gasIncluded7702');
      this.update((state) => {
        state.batchSellTrades = trades;
        state.batchSellTradesLoadingStatus = RequestStatus.FETCHED;
      });
    } catch {
      // After an abort, leave the state alone: a newer call may have set its own loading status.
      if (signal.aborted) return;
      this.update((state) => {
        // Remove earlier trades too, so that they can't be taken for the answer to this request.
        state.batchSellTrades = DEFAULT_BRIDGE_CONTROLLER_STATE.batchSellTrades;
        state.batchSellTradesLoadingStatus = RequestStatus.ERROR;
      });
    }
  }

  /** Keeps the last quotes, for the screen and for a running submission. */
  stopPollingForQuotes(reason?: AbortReason, context?: QuoteRequestContext): void {
    // This also stops an update that still waits for the chain; otherwise it would start polling
    // after the stop.
    this.#updateCount += 1;
    this.stopAllPolling();
    // A run that is cut short while loading is reported here, provided that the caller passes a
    // context.
    if (this.state.quotesLoadingStatus === RequestStatus.LOADING && context) {
      this.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.QuotesReceived, context);
    }
    this.#quoteAbort?.abort(reason);
    this.#batchSellAbort?.abort(reason);
  }

  /**
   * Without an index, all rows are replaced by a single empty one. With an index, just that row is
   * emptied, but the results of all rows are cleared.
   */
  resetState(
    reason: AbortReason = AbortReason.ResetState,
    index: number | null = null,
    context?: QuoteRequestContext,
  ): void {
    // Stop first: this reads the loading status, which the update below clears.
    this.stopPollingForQuotes(reason, context);
    this.update((state) => {
      const { quoteRequest } = state;
      Object.assign(state, NO_RESULTS);
      // The emptied row keeps its place, so the other rows keep their indexes: index 1 of [a, b,
      // c] gives [a, {}, c].
      state.quoteRequest =
        index === null
          ? DEFAULT_BRIDGE_CONTROLLER_STATE.quoteRequest
          : [...quoteRequest.slice(0, index), DEFAULT_QUOTE_REQUEST, ...quoteRequest.slice(index + 1)];
    });
  }

  /** Uses the chain's own interval if there is one, otherwise the general one. */
  setChainIntervalLength(): void {
    const { chains, refreshRate } = getBridgeFeatureFlags(this.messenger);
    const srcChainId = this.state.quoteRequest[0]?.srcChainId;
    // The first row decides for a whole batch. A chain rate of 0 counts as missing, because of
    // `||`.
    this.setIntervalLength((srcChainId && chains[formatChainIdToCaip(srcChainId)]?.refreshRate) || refreshRate);
  }

  setInputPrimaryDenomination(denomination: InputPrimaryDenomination): void {
    this.update((state) => {
      state.inputPrimaryDenomination = denomination;
    });
  }

  /**
   * Adds the common properties to an event. The caller's properties come last, so they replace a
   * common one of the same name.
   */
  trackUnifiedSwapBridgeEvent(eventName: string, properties: Record<string, unknown> = {}): void {
    // Remember the location, so that later events without one still carry it.
    if (typeof properties.location === 'string') this.#location = properties.location;
    const { inputPrimaryDenomination = 'token_amount' } = this.state;
    this.#options.trackEvent(eventName, {
      action_type: 'swapbridge-v1',
      input_primary_denomination: inputPrimaryDenomination,
      ...(this.#location && { location: this.#location }),
      ...properties,
    });
  }

  /** The screen that the user came from. */
  getLocation(): string | undefined {
    return this.#location;
  }

  /**
   * Runs once per poll. It leaves the previous quotes in place until new ones arrive or the run
   * fails, so a refresh doesn't empty the list.
   */
  protected async executePoll({ quoteRequests, context }: QuoteInput): Promise<void> {
    this.#quoteAbort?.abort(AbortReason.NewQuoteRequest);
    this.#quoteAbort = new AbortController();
    // The checks below must use this run's signal, because the next run replaces the field.
    const { signal } = this.#quoteAbort;
    this.update((state) => {
      state.quotesLoadingStatus = RequestStatus.LOADING;
      state.quoteFetchError = null;
      state.quoteStreamComplete = null;
    });
    const [first] = quoteRequests as [BridgeQuoteRequest];
    // Quotes don't depend on prices, so neither wait for them nor let their failure end the run.
    void this.#updateAssetExchangeRates(quoteRequests, signal).catch(() => undefined);
    void this.#updateRentExemption(first, signal);
    const featureId = context.feature_id;
    const fetchAll = async () => {
      // In a batch sell, a request without an answer does not affect the others.
      const answers = await Promise.allSettled(
        quoteRequests.map((request) => this.fetchQuotes(request, featureId, signal)),
      );
      // A request that was answered with no quotes still counts as answered here.
      const lists = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
      // The run fails only if every request failed, and then with the first row's error.
      if (lists.length === 0) throw (answers[0] as PromiseRejectedResult).reason;
      if (signal.aborted) return;
      this.update((state) => {
        // Replace the quotes of all rows at once, in the order of the rows.
        state.quotes = lists.flat();
        // Refreshes keep the first value, until `resetState` clears it.
        state.quotesInitialLoadTime ??= this.#sinceRequest();
        state.quotesLoadingStatus = RequestStatus.FETCHED;
      });
    };
    const { trace = traceFallback } = this.#options;
    const traceName =
      quoteRequests.length > 1
        ? TraceName.BatchSellQuotesFetched
        : isCrossChain(first.srcChainId, first.destChainId)
          ? TraceName.BridgeQuotesFetched
          : TraceName.SwapQuotesFetched;
    try {
      await trace({ name: traceName }, async () => {
        // The stream takes one request, so a batch goes to the plain requests directly.
        if (quoteRequests.length > 1) return fetchAll();
        // If the service or the connection does not support streams, fall back to a plain request.
        return this.#receiveQuoteStream(first, featureId, signal).catch(async (error) => {
          // After an abort nobody waits for these quotes. Rethrow, so that no second request is
          // sent; the outer catch then ignores the error.
          if (signal.aborted) throw error;
          await fetchAll();
        });
      });
    } catch (error) {
      if (signal.aborted) return;
      this.update((state) => {
        // Unlike a running refresh, a failed one removes the old quotes.
        state.quotes = [];
        state.quoteFetchError = toErrorMessage(error);
        state.quotesLoadingStatus = RequestStatus.ERROR;
      });
      this.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.QuotesError, {
        ...context,
        error_message: toErrorMessage(error),
      });
    }
    if (signal.aborted) return;
    // Failed runs get here too. They count as refreshes, so a service that is down is not polled
    // without end.
    this.update((state) => {
      state.quotesLastFetched = Date.now();
      state.quotesRefreshCount += 1;
    });
    // With a maximum of 5, polling ends after the fifth run. `resetState` sets the count back to 0
    // for the next request. Nothing is aborted here, so prices that are still loading can arrive.
    if (this.state.quotesRefreshCount >= getBridgeFeatureFlags(this.messenger).maxRefreshCount) this.stopAllPolling();
  }

  /**
   * Adds quotes to the state as they arrive. If it rejects, `executePoll` falls back to plain
   * requests, which replace whatever the stream had added.
   */
  async #receiveQuoteStream(
    request: BridgeQuoteRequest,
    featureId: FeatureId | undefined,
    signal: AbortSignal,
  ): Promise<void> {
    const { clientId, clientVersion, bridgeApiBaseUrl, fetchStream, getLayer1GasFee, messenger } = this.#options;
    const account = this.#getAccount(request);
    // Quotes whose fees are still being calculated. `onClose` waits for them.
    const pending = new Set<Promise<void>>();
    let addedCount = 0;
    const addQuote = async (item: QuoteResponse) => {
      const chainId = item.chainId ?? formatChainIdToCaip(request.srcChainId);
      const quotes = await appendFeesToQuotes(chainId, [item], messenger, getLayer1GasFee, account);
      // The fee step can return no quote, and the wait can outlast the run. Neither may touch the
      // state.
      if (quotes.length === 0 || signal.aborted) return;
      // There is no wait between this line and the increase, so two quotes that finish together
      // can't both count as the first.
      const isFirst = addedCount === 0;
      addedCount += 1;
      this.update((state) => {
        // The first new quote replaces those of the previous poll; later ones are added to it.
        if (isFirst) state.quotes = [];
        if (isFirst) state.quotesInitialLoadTime ??= this.#sinceRequest();
        state.quotes.push(...(quotes as typeof state.quotes));
      });
    };
    const jwt = await this.#getToken();
    // Uses the answer that `#completeRequest` stored. If the chain couldn't be read, it may be
    // undefined, which counts as false.
    const prepared = this.#withOverrides(request, featureId, Boolean(request.resetApproval));
    await fetchBridgeQuoteStream(
      fetchStream,
      prepared,
      signal,
      featureId,
      clientId,
      jwt,
      bridgeApiBaseUrl,
      {
        onQuoteValidationFailure: (keys) => this.#reportValidationFailures(keys, featureId),
        onValidQuoteReceived: async (item) => {
          // Register the task before waiting for it, so that `onClose` can see it.
          const task = addQuote(item);
          pending.add(task);
          await task.finally(() => pending.delete(task));
        },
        onTokenWarning: (warning) =>
          this.update((state) => {
            // Warnings stay in the state between polls, so each refresh would otherwise add the
            // same ones again.
            const isKnown = state.tokenWarnings.some(({ feature_id }) => feature_id === warning.feature_id);
            if (!isKnown) state.tokenWarnings.push(warning);
          }),
        onComplete: (record) =>
          this.update((state) => {
            state.quoteStreamComplete = record;
          }),
        onClose: async () => {
          // The stream can close while fees are still being calculated. Without this wait the
          // status would say fetched before the last quotes are there.
          await Promise.allSettled(pending);
          if (signal.aborted) return;
          this.update((state) => {
            // No quote replaced those of the previous poll, so remove them here.
            if (addedCount === 0) state.quotes = [];
            state.quotesLoadingStatus = RequestStatus.FETCHED;
          });
        },
      },
      clientVersion,
    );
  }

  /** Updates the prices of the traded assets and of the coins that pay the fees. */
  async #updateAssetExchangeRates(requests: BridgeQuoteRequest[], signal: AbortSignal): Promise<void> {
    // A set, because rows of a batch can share a token or a fee coin.
    const assetIds = new Set(
      requests.flatMap(({ srcTokenAddress, srcChainId, destTokenAddress, destChainId }) => [
        ...getAssetIdsForToken(srcTokenAddress, srcChainId),
        ...getAssetIdsForToken(destTokenAddress, destChainId),
      ]),
    );
    const { currentCurrency } = this.messenger.call('AssetsController:getExchangeRatesForBridge');
    if (assetIds.size === 0) return;
    const { clientId, clientVersion, pricesApiBaseUrl } = this.#options;
    const prices = await fetchAssetPrices({
      assetIds: [...assetIds],
      currencies: new Set([currentCurrency, 'usd']),
      clientId,
      clientVersion,
      fetchFn: this.#getJson,
      baseUrl: pricesApiBaseUrl,
      signal,
    });
    if (signal.aborted) return;
    this.update((state) => {
      // Merge the prices into the earlier ones, so that an asset missing from this answer keeps
      // its last price.
      Object.assign(state.assetExchangeRates, toExchangeRates(currentCurrency, prices));
    });
  }

  async #updateRentExemption(request: BridgeQuoteRequest, signal: AbortSignal): Promise<void> {
    const moxelId = this.#getAccount(request)?.metadata.moxel?.id;
    // Other chains, and accounts without such an id, keep the default or the last value.
    if (!isSolanaChainId(request.srcChainId) || !moxelId) return;
    const lamports = await getMinimumBalanceForRentExemptionInLamports(moxelId, this.messenger);
    if (signal.aborted) return;
    this.update((state) => {
      state.minimumBalanceForRentExemptionInLamports = lamports;
    });
  }

  /** Adds what only the chain knows: whether the balance is sufficient, and whether an old allowance must be reset. */
  async #completeRequest(request: BridgeQuoteRequest): Promise<BridgeQuoteRequest> {
    // Both checks below are made for EVM chains. Other requests go on without `insufficientBal`
    // and `resetApproval` being set here.
    if (isNonEvmChainId(request.srcChainId)) return request;
    const { srcChainId, srcTokenAddress, srcTokenAmount, walletAddress } = request;
    try {
      const { blockTracker, provider } = this.#getNetworkClient(srcChainId);
      // Look for a new block first, which drops cached reads: money may have just arrived.
      await blockTracker.checkForLatestBlock();
      const [isSufficient, resetApproval] = await Promise.all([
        hasSufficientBalance(provider, walletAddress, srcTokenAddress, srcTokenAmount, srcChainId),
        this.#needsApprovalReset(request),
      ]);
      return { ...request, insufficientBal: !isSufficient, resetApproval };
    } catch {
      // Quotes can be shown without a node. The chain checks the transaction when it is submitted.
      return request;
    }
  }

  /**
   * USDT on Ethereum refuses to change one allowance above zero directly into another, so a
   * remainder that is too small has to be set to zero first. For other tokens the answer is false,
   * without a call to the node.
   */
  async #needsApprovalReset({
    srcChainId,
    srcTokenAddress,
    srcTokenAmount,
    walletAddress,
    resetApproval = false,
  }: BridgeQuoteRequest): Promise<boolean> {
    if (isNonEvmChainId(srcChainId)) return false;
    const chainId = formatChainIdToHex(srcChainId);
    if (!isEthUsdt(chainId, srcTokenAddress)) return false;
    try {
      const { provider } = this.#getNetworkClient(srcChainId);
      const allowances = await Promise.all(
        this.#options
          .getSpenders(chainId)
          .map((spender) => fetchAllowance(srcTokenAddress, walletAddress, spender, provider)),
      );
      // For an amount of 100, an allowance of 50 needs a reset, while 0 and 150 don't. One such
      // spender is enough. `BigInt` throws unless the amount is a whole number, and then the catch
      // decides.
      return allowances.some((allowance) => allowance && allowance < BigInt(srcTokenAmount));
    } catch {
      // The allowance is unknown, so keep what an earlier check stored in the request.
      return resetApproval;
    }
  }

  #withOverrides(
    request: BridgeQuoteRequest,
    featureId: FeatureId | undefined,
    resetApproval: boolean,
  ): BridgeQuoteRequest {
    // Without a feature id there are no overrides.
    const overrides = featureId && getBridgeFeatureFlags(this.messenger).quoteRequestOverrides?.[featureId];
    // Flags may change how quotes are requested, but never the assets, the payer or the receiver.
    const { srcChainId, srcTokenAddress, srcTokenAmount, walletAddress } = request;
    const { destChainId, destTokenAddress, destWalletAddress } = request;
    const trade = { srcChainId, srcTokenAddress, srcTokenAmount, destChainId, destTokenAddress, destWalletAddress };
    // Later spreads win, so the order protects the trade. An absent `destWalletAddress` is also
    // copied, as undefined, and thus removes a receiver that the flags might name.
    return { ...request, ...overrides, ...trade, walletAddress, resetApproval };
  }

  /**
   * Both callers use this inside a `try`, so an error here leads to their fallback.
   */
  #getNetworkClient(chainId: string) {
    const hexChainId = formatChainIdToHex(chainId);
    const networkClientId = this.messenger.call('NetworkController:findNetworkClientIdByChainId', hexChainId);
    return this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
  }

  #getAccount({ walletAddress }: BridgeQuoteRequest): InternalAccount | undefined {
    return this.messenger.call('AccountsController:getAccountByAddress', walletAddress);
  }

  #getToken(): Promise<string | undefined> {
    return getOptionalBearerToken(() => this.messenger.call('AuthenticationController:getBearerToken'));
  }

  /**
   * Null if no valid request has been made yet.
   */
  #sinceRequest(): number | null {
    return this.#requestTime === undefined ? null : Date.now() - this.#requestTime;
  }

  /**
   * An arrow function in a field, because it is handed to the API client as a plain function and
   * still needs `this`.
   */
  readonly #getJson = (url: string, init?: RequestInit) =>
    fetchJson(url, { ...init, fetchFunction: this.#options.fetch });
  readonly #getResponse: FetchFunction = (url, init) =>
    fetchAndRead(url, { ...init, fetchFunction: this.#options.fetch }, async (response) => {
      // Read the whole body inside `fetchAndRead`, then wrap the text in a new response that the
      // caller can read. The headers are not carried over.
      const body = await response.text();
      const { status, statusText } = response;
      return new Response(body, { status, statusText });
    });

  #trackInputChange(params: DraftQuoteRequest, featureId: FeatureId | undefined, index: number): void {
    // A row that doesn't exist yet counts as empty, so each input given for it is reported.
    const previous = this.state.quoteRequest[index] ?? {};
    const inputs = {
      srcTokenAddress: 'token_source',
      destTokenAddress: 'token_destination',
      srcChainId: 'chain_source',
      destChainId: 'chain_destination',
      slippage: 'slippage',
    } as const;
    for (const [key, input] of Object.entries(inputs) as [keyof typeof inputs, string][]) {
      // A removed input is not reported. If the slippage goes from 1 to 2 and the rest stays the
      // same, this sends one event.
      if (params[key] === undefined || params[key] === previous[key]) continue;
      this.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.InputChanged, {
        input,
        input_value: params[key],
        feature_id: featureId ?? FeatureId.UNIFIED_SWAP_BRIDGE,
      });
    }
  }

  #reportValidationFailures(failures: string[], featureId: FeatureId | undefined): void {
    // Callers pass their list even if it is empty, and that must not produce an event.
    if (failures.length === 0) return;
    this.trackUnifiedSwapBridgeEvent(UnifiedSwapBridgeEventName.QuotesValidationFailed, {
      failures,
      feature_id: featureId ?? FeatureId.UNIFIED_SWAP_BRIDGE,
    });
  }
}
