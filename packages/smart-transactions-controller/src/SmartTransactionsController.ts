import {
  BaseController,
  type FetchFunction,
  isYoungerThan,
  type TraceFunction,
  traceFallback,
} from '@nembra/controller-host';
import type { Hex, Json } from '@nembra/primitives';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { type ReportedStatuses, SmartTransactionsApi } from './SmartTransactionsApi';
import {
  type ClientId,
  type SmartTransaction,
  type SmartTransactionEvent,
  type SmartTransactionFees,
  SmartTransactionStatuses,
  type SmartTransactionsControllerMessenger,
  type SmartTransactionsControllerState,
  type SubmitSignedTransactionsRequest,
  type SubmitSignedTransactionsResponse,
  type TradeTransaction,
} from './types';

const metadata = {
  smartTransactionsState: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
};

export const getDefaultSmartTransactionsControllerState = (): SmartTransactionsControllerState => ({
  smartTransactionsState: { smartTransactions: {}, livenessByChainId: {} },
});

const DEFAULT_INTERVAL_MS = 1_000;
const SHORTEST_INTERVAL_MS = 250;
/** After this time without a status, the relay will not report one any more. */
const LONGEST_SILENCE_MS = 10 * 60_000;
const KEPT_PER_CHAIN = 50;
/** One payment asks several times whether the relay works. The user would wait for each answer. */
const LIVE_FOR_MS = 3_000;

export type SmartTransactionsControllerOptions = {
  messenger: SmartTransactionsControllerMessenger;
  state?: Partial<SmartTransactionsControllerState>;
  url: string;
  fetch: FetchFunction;
  supportedChainIds: Hex[];
  clientId: ClientId;
  getKestlyticsProps: () => Promise<Record<string, Json>>;
  trackKestlyticsEvent: (event: SmartTransactionEvent) => void;
  trace?: TraceFunction;
};

/**
 * Sends signed transactions to a relay instead of the network's nodes, and follows each until the relay reports its
 * end.
 */
export class SmartTransactionsController extends BaseController<
  'SmartTransactionsController',
  SmartTransactionsControllerState,
  SmartTransactionsControllerMessenger
> {
  readonly #options: SmartTransactionsControllerOptions;
  #api: SmartTransactionsApi | undefined;
  #intervalMs = DEFAULT_INTERVAL_MS;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isPolling = false;
  #isDestroyed = false;
  /** By chain: whether the relay works, as it has just answered or is about to answer. */
  readonly #liveness = new Map<Hex, { answer: Promise<boolean>; answeredAt?: number }>();

  constructor(options: SmartTransactionsControllerOptions) {
    const { messenger, state } = options;
    super({
      name: 'SmartTransactionsController',
      metadata,
      messenger,
      state: { ...getDefaultSmartTransactionsControllerState(), ...state },
    });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, [
      'fetchLiveness',
      'getFees',
      'setStatusRefreshInterval',
      'submitSignedTransactions',
    ]);
  }

  get #relay(): SmartTransactionsApi {
    const { clientId, fetch, messenger, url } = this.#options;
    this.#api ??= new SmartTransactionsApi({
      url,
      clientId,
      fetch,
      getBearerToken: () => getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken')),
    });
    return this.#api;
  }

  /** Whether the relay currently works on a chain. False if it does not answer. */
  fetchLiveness({ chainId }: { chainId: Hex }): Promise<boolean> {
    const { answer: known, answeredAt = Date.now() } = this.#liveness.get(chainId) ?? {};
    if (known && isYoungerThan(LIVE_FOR_MS, answeredAt)) return known;
    const answer = this.#askForLiveness(chainId);
    const forget = () => this.#liveness.delete(chainId);
    this.#liveness.set(chainId, { answer });
    answer.then(
      (isLive) => (isLive ? this.#liveness.set(chainId, { answer, answeredAt: Date.now() }) : forget()),
      forget,
    );
    return answer;
  }

  async #askForLiveness(chainId: Hex): Promise<boolean> {
    const isLive =
      this.#options.supportedChainIds.includes(chainId) &&
      (await this.#relay.fetchLiveness(chainId).catch(() => false));
    this.update(({ smartTransactionsState }) => {
      smartTransactionsState.livenessByChainId[chainId] = isLive;
    });
    return isLive;
  }

  async getFees(tradeTx: TradeTransaction, approvalTx?: TradeTransaction): Promise<SmartTransactionFees> {
    const { chainId } = tradeTx;
    this.#checkChain(chainId);
    const fees = await this.#relay.fetchFees(chainId, approvalTx ? [approvalTx, tradeTx] : [tradeTx]);
    return { tradeTxFees: { fees } };
  }

  setStatusRefreshInterval(interval: number): void {
    if (Number.isFinite(interval)) this.#intervalMs = Math.max(interval, SHORTEST_INTERVAL_MS);
    this.#pollSoon();
  }

  async submitSignedTransactions(request: SubmitSignedTransactionsRequest): Promise<SubmitSignedTransactionsResponse> {
    const { chainId, transactionIds } = request;
    this.#checkChain(chainId);
    const { trace = traceFallback } = this.#options;
    const response = await trace({ name: 'Smart Transaction' }, () => this.#relay.submit(request));
    const { uuid } = response;
    const submitted = { uuid, chainId, creationTime: Date.now(), transactionIds, statusMetadata: {} };
    this.#store({ ...submitted, status: SmartTransactionStatuses.PENDING });
    this.#pollSoon();
    return response;
  }

  /** Deletes all data before another wallet replaces this one. */
  clearState(): void {
    this.update(getDefaultSmartTransactionsControllerState);
  }

  override destroy(): void {
    this.#isDestroyed = true;
    clearTimeout(this.#timer);
    super.destroy();
  }

  #checkChain(chainId: Hex): void {
    if (!this.#options.supportedChainIds.includes(chainId)) {
      throw new Error(`Smart transactions are not supported on chain ${chainId}`);
    }
  }

  #pollSoon(): void {
    clearTimeout(this.#timer);
    if (this.#isDestroyed || this.#isPolling || this.#getPending().length === 0) return;
    this.#timer = setTimeout(async () => {
      this.#isPolling = true;
      await this.#fetchStatuses();
      this.#isPolling = false;
      this.#pollSoon();
    }, this.#intervalMs);
  }

  #getPending(): SmartTransaction[] {
    const { smartTransactions } = this.state.smartTransactionsState;
    return Object.values(smartTransactions)
      .flat()
      .filter(({ status }) => status === SmartTransactionStatuses.PENDING);
  }

  async #fetchStatuses(): Promise<void> {
    const pending = this.#getPending();
    for (const chainId of new Set(pending.map((transaction) => transaction.chainId))) {
      const ofChain = pending.filter((transaction) => transaction.chainId === chainId);
      const uuids = ofChain.map(({ uuid }) => uuid);
      // The relay may be temporarily unavailable.
      const statuses: ReportedStatuses = await this.#relay.fetchStatuses(chainId, uuids).catch(() => ({}));
      if (this.#isDestroyed) return;
      // The wallet may have been erased meanwhile.
      const held = new Set(this.#getPending().map(({ uuid }) => uuid));
      for (const transaction of ofChain) {
        if (held.has(transaction.uuid)) this.#takeStatus(transaction, statuses[transaction.uuid]);
      }
    }
  }

  #takeStatus(transaction: SmartTransaction, reported: ReportedStatuses[string] | undefined): void {
    const { PENDING, UNKNOWN } = SmartTransactionStatuses;
    const isSilent = !reported || reported.status === UNKNOWN;
    const hasGivenUp = !isYoungerThan(LONGEST_SILENCE_MS, transaction.creationTime);
    const status = isSilent ? (hasGivenUp ? UNKNOWN : PENDING) : reported.status;
    if (status === transaction.status) return;
    const statusMetadata = reported?.minedHash ? { minedHash: reported.minedHash } : {};
    this.#store({ ...transaction, status, statusMetadata });
  }

  #store(transaction: SmartTransaction): void {
    const { uuid, chainId, status, statusMetadata } = transaction;
    this.update(({ smartTransactionsState: { smartTransactions } }) => {
      const others = (smartTransactions[chainId] ?? []).filter((other) => other.uuid !== uuid);
      smartTransactions[chainId] = [transaction, ...others].slice(0, KEPT_PER_CHAIN);
    });
    this.messenger.publish('SmartTransactionsController:smartTransaction', { uuid, status, statusMetadata });
    void this.#track(transaction);
  }

  async #track({ chainId, status }: SmartTransaction): Promise<void> {
    try {
      const { getKestlyticsProps, trackKestlyticsEvent } = this.#options;
      const properties = { ...(await getKestlyticsProps()), stx_status: status, chain_id: chainId };
      trackKestlyticsEvent({ event: { category: 'Smart Transaction Status Updated' }, properties });
    } catch {
      // A failure in analytics must not affect a payment.
    }
  }
}
