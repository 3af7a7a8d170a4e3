import {
  AbortReason,
  type BatchSellTradesResponse,
  type BridgeQuote,
  getAccountHardwareType,
  type InputPrimaryDenomination,
  IntentOrderStatus,
  type QuoteRequestContext,
  type QuoteResponse,
  type StatusResponse,
  StatusTypes,
  UnifiedSwapBridgeEventName,
} from '@nembra/bridge-controller';
import {
  BaseController,
  correctedNow,
  type FetchFunction,
  HttpError,
  isYoungerThan,
  Mutex,
  Poller,
  type StateMetadata,
  type TraceFunction,
  traceFallback,
} from '@nembra/controller-host';
import { CLAIM_LIMIT_MS } from '@nembra/network-controller';
import {
  type CaipAssetType,
  formatChainIdToCaip,
  isHex,
  isNonEvmChainId,
  isSameHex,
  providerErrors,
  toErrorMessage,
} from '@nembra/primitives';
import {
  findReplacement,
  type GetSimulationConfig,
  type TransactionMeta,
  TransactionStatus,
  TransactionType,
} from '@nembra/transaction-controller';
import {
  ALLOWED_FEATURE_IDS_FOR_STATUS_EVENTS,
  BRIDGE_STATUS_CONTROLLER_NAME,
  MAX_ATTEMPTS,
  PollingStatus,
  REFRESH_INTERVAL_MS,
} from './constants';
import {
  createHistoryItem,
  findHistoryOf,
  findOpenTrades,
  findOrderSpender,
  findTradeRecord,
  isCrossChainItem,
  isOfAccount,
  isOpenOrder,
  isPending,
  type SubmissionDetails,
} from './history';
import {
  getApprovalTraceParams,
  getEVMTxPropertiesFromTransactionMeta,
  getFinalizedTxProperties,
  getPreConfirmationPropertiesFromQuote,
  getRequestMetadataFromHistory,
  getRequestParamFromHistory,
  getTraceParams,
  getTradeDataFromHistory,
  getTxStatusesFromHistory,
  shareReceivedAmount,
} from './metrics';
import { type BridgeApiAccess, QuoteStatusApiService } from './quoteStatus/QuoteStatusApiService';
import { QuoteStatusManager } from './quoteStatus/QuoteStatusManager';
import { hasEndedWithoutEffect, hasNestedSwapTransactions, isCrossChainTx } from './records';
import { carryOut, planSubmission, type SubmissionContext, type SubmittedTrade } from './submission';
import { TransferApi } from './TransferApi';
import {
  findPayout,
  generateActionId,
  getAccountByAddress,
  getJwt,
  getMaxPendingHistoryItemAgeMs,
  getSelectedChainId,
  getTransactionMetaById,
  getTransactions,
  hasComeBack,
  hasFailedToLeave,
  hasPaidIn,
  hasTimePassed,
  noteRecipient,
  updateTransaction,
} from './transactions';
import type { BridgeHistoryItem, BridgeStatusControllerMessenger, BridgeStatusControllerState } from './types';
import { UncertainTradeError } from './UncertainTradeError';

const name = BRIDGE_STATUS_CONTROLLER_NAME;
const RETRY_INTERVAL_MS = 30_000;
/** How long after a reported failure a service may still pay or refund. */
const REVISED_FOR_MS = 7 * 24 * 3_600_000;

export const DEFAULT_BRIDGE_STATUS_CONTROLLER_STATE: BridgeStatusControllerState = {
  txHistory: {},
  quoteUpdateStatusStore: {},
};

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true };
const metadata: StateMetadata<BridgeStatusControllerState> = {
  txHistory: kept,
  quoteUpdateStatusStore: { ...kept, usedInUi: false },
};

export type BridgeStatusControllerOptions = {
  messenger: BridgeStatusControllerMessenger;
  state?: Partial<BridgeStatusControllerState>;
  clientId: string;
  clientVersion?: string;
  fetch: FetchFunction;
  bridgeApiBaseUrl: string;
  /** Whether a quote may call the contract, or have it approved. */
  isAllowedContract(chainId: string, address: string): boolean;
  /** The service that simulates a swap before it is signed. */
  getSimulationConfig: GetSimulationConfig;
  /** Resolves when the history is stored. No trade may be sent before that. */
  flush(): Promise<void>;
  trace?: TraceFunction;
};

type AbTests = { abTests?: Record<string, string>; activeAbTests?: { key: string; value: string }[] };
type SubmitOptions = AbTests & {
  accountAddress: string;
  isStxEnabled?: boolean;
  quotesReceivedContext?: QuoteRequestContext;
  location?: string;
  tokenSecurityTypeDestination?: string | null;
};
type AnyQuote = QuoteResponse | BridgeQuote;
type StartPollingRequest = { bridgeTxMeta: TransactionMeta; quoteResponse: AnyQuote } & Omit<
  SubmissionDetails,
  'actionId' | 'account'
> & { accountAddress: string };

/** Submits chosen quotes, each only once, and follows every trade until the chains show how it ended. */
export class BridgeStatusController extends BaseController<
  typeof name,
  BridgeStatusControllerState,
  BridgeStatusControllerMessenger
> {
  readonly #options: BridgeStatusControllerOptions;
  readonly #poller = new Poller(REFRESH_INTERVAL_MS);
  readonly #polls = new Map<string, symbol>();
  readonly #quoteStatusApi: QuoteStatusApiService;
  readonly #quoteStatusManager: QuoteStatusManager;
  readonly #submission: Omit<SubmissionContext, 'checkOpen' | 'untilCancelled'>;
  /**
   * Trades whose money has arrived. They are added at once, so that two parallel checks cannot count the same money.
   */
  readonly #arrived = new Set<string>();
  /** One for each running submission. */
  readonly #cancels = new Set<() => void>();
  #isDestroyed = false;
  /** By account and chain: the trades that need an approval take turns. */
  readonly #turns = new Map<string, Mutex>();
  /** The quotes and action ids of running submissions. */
  readonly #underWay = new Set<string>();

  constructor(options: BridgeStatusControllerOptions) {
    const { messenger, state, bridgeApiBaseUrl, clientId, clientVersion, fetch, flush, isAllowedContract } = options;
    super({ name, metadata, messenger, state: { ...DEFAULT_BRIDGE_STATUS_CONTROLLER_STATE, ...state } });
    this.#options = options;
    const getToken = () => getJwt(messenger);
    const access: BridgeApiAccess = { baseUrl: bridgeApiBaseUrl, clientId, clientVersion, fetch, getJwt: getToken };
    const transferApi = new TransferApi(access);
    this.#submission = {
      messenger,
      transferApi,
      getSimulationConfig: options.getSimulationConfig,
      isAllowedContract,
      flush,
      changeItem: (key, change, newKey) => this.#changeItem(key, change, newKey),
      findOpenTrades: (sale) => findOpenTrades(this.state.txHistory, getTransactions(messenger), sale),
      findOrderSpender: (sale) => findOrderSpender(this.state.txHistory, getTransactions(messenger), sale),
      acquireTurn: ({ address }, chainId) => {
        const key = `${address}|${chainId}`;
        const turns = this.#turns.get(key) ?? new Mutex();
        this.#turns.set(key, turns);
        return turns.acquire();
      },
      traceApproval: (key, quote, approve) => {
        const { trace = traceFallback } = options;
        return trace(getApprovalTraceParams(quote, this.state.txHistory[key]?.isStxEnabled ?? false), approve);
      },
    };
    this.#quoteStatusApi = new QuoteStatusApiService(access);
    this.#quoteStatusManager = new QuoteStatusManager({
      api: this.#quoteStatusApi,
      read: () => this.state.quoteUpdateStatusStore,
      write: (id, record) =>
        this.update((draft) => {
          if (record) draft.quoteUpdateStatusStore[id] = record;
          else delete draft.quoteUpdateStatusStore[id];
        }),
      retryIntervalMs: RETRY_INTERVAL_MS,
      maxAgeMs: () => getMaxPendingHistoryItemAgeMs(messenger),
      isReady: () => true,
    });
    messenger.registerMethodActionHandlers(this, ['getBridgeHistoryItemByTxMetaId']);
    messenger.subscribe('TransactionController:transactionStatusUpdated', ({ transactionMeta }) =>
      this.#onTransactionStatus(transactionMeta),
    );
  }

  /**
   * Continues what an earlier run left unfinished. Call it after the transaction controller has checked its records.
   */
  resume(): void {
    for (const [key, item] of Object.entries(this.state.txHistory)) {
      if (!isPending(item) || this.#underWay.has(item.actionId)) continue;
      this.#changeItem(key, { attempts: undefined });
      this.#resumeItem(key, item);
    }
    void this.#quoteStatusManager.processInitial();
  }

  /**
   * Asks once more about trades that their service has reported as failed in the last days. It may have paid or
   * refunded them since.
   */
  async reviseFailures(): Promise<void> {
    const isRecent = ({ reportedFailedAt = 0 }: BridgeHistoryItem) =>
      isYoungerThan(REVISED_FOR_MS, reportedFailedAt, correctedNow());
    const failures = Object.entries(this.state.txHistory).filter(([, item]) => hasFailed(item) && isRecent(item));
    // A failed request is repeated at the next look.
    await Promise.allSettled(failures.map(([key, item]) => this.#reviseFailure(key, item)));
  }

  async #reviseFailure(key: string, item: BridgeHistoryItem): Promise<void> {
    const answer = await this.#askForTransfer(key, item);
    const latest = this.state.txHistory[key];
    if (!answer || !latest || !hasFailed(latest)) return;
    if (answer.status === StatusTypes.COMPLETE) this.#applyStatus(key, latest, answer);
    else if (answer.refund) this.#changeItem(key, { status: { ...latest.status, refund: answer.refund } });
  }

  /** Stops polling until `resume`. */
  rest(): void {
    for (const key of [...this.#polls.keys()]) this.#stopPolling(key);
    this.#quoteStatusManager.stop();
  }

  override destroy(): void {
    this.#isDestroyed = true;
    this.#poller.stopAllPolling();
    this.#quoteStatusManager.stop();
    super.destroy();
  }

  /** Cancels running submissions: nothing more is signed or sent. Trades that were sent continue. */
  cancelSubmission(): void {
    for (const cancel of this.#cancels) cancel();
  }

  #openSubmission(): { context: SubmissionContext; close(): void } {
    let isCancelled = false;
    let cancel = () => {};
    const cancelled = new Promise<never>((_resolve, reject) => {
      cancel = () => {
        isCancelled = true;
        reject(providerErrors.userRejectedRequest());
      };
    });
    cancelled.catch(() => undefined);
    this.#cancels.add(cancel);
    const context: SubmissionContext = {
      ...this.#submission,
      checkOpen: () => {
        if (this.#isDestroyed) throw new Error('The wallet was closed');
        if (isCancelled) throw providerErrors.userRejectedRequest();
      },
      untilCancelled: (work) => Promise.race([work, cancelled]),
    };
    return { context, close: () => this.#cancels.delete(cancel) };
  }

  /** Resolves with the trade's record once it was sent. */
  async submitTx(
    accountAddress: string,
    quoteResponse: AnyQuote | AnyQuote[],
    isStxEnabled: boolean,
    quotesReceivedContext?: QuoteRequestContext,
    location?: string,
    abTests?: AbTests['abTests'],
    activeAbTests?: AbTests['activeAbTests'],
    tokenSecurityTypeDestination: string | null = null,
    batchSellTrades?: BatchSellTradesResponse | null,
    inputPrimaryDenomination?: InputPrimaryDenomination,
  ): Promise<SubmittedTrade> {
    const quoteResponses = [quoteResponse].flat().map(getOriginalQuote);
    const marks = quoteResponses.map(({ quote }) => `${accountAddress.toLowerCase()}|${quote.requestId}`);
    // A double tap, or a second screen, must not send the trade twice.
    if (marks.some((mark) => this.#underWay.has(mark))) throw new Error('This trade is being submitted already');
    const hasLeft = (item: BridgeHistoryItem) =>
      item.status.status !== StatusTypes.FAILED &&
      isOfAccount(item, accountAddress) &&
      quoteResponses.some(({ quote }) => quote.requestId === item.quote.requestId);
    if (Object.values(this.state.txHistory).some(hasLeft)) throw new Error('This trade has been submitted already');
    for (const mark of marks) this.#underWay.add(mark);
    const keys: string[] = [];
    const { flush, trace = traceFallback } = this.#options;
    const { context, close } = this.#openSubmission();
    try {
      this.messenger.call(
        'BridgeController:stopPollingForQuotes',
        AbortReason.TransactionSubmitted,
        quotesReceivedContext,
      );
      const isBatchSell = Array.isArray(quoteResponse);
      const plan = await planSubmission(context, { accountAddress, quoteResponses, isBatchSell, batchSellTrades });
      const batchId = plan.kind === 'batch' ? plan.batchId : undefined;
      for (const [batchIndex, response] of quoteResponses.entries()) {
        const actionId = generateActionId();
        keys.push(actionId);
        this.#underWay.add(actionId);
        this.#addItem(actionId, response, {
          account: plan.account.address,
          actionId,
          batchId,
          batchIndex,
          isStxEnabled,
          location,
          abTests,
          activeAbTests,
          tokenSecurityTypeDestination,
          slippagePercentage: this.#getSlippage(),
          ...(isBatchSell && batchIndex === 0 && batchSellTrades?.fee && { proceedsFee: toFee(batchSellTrades.fee) }),
        });
        this.#track(UnifiedSwapBridgeEventName.Submitted, {
          ...getPreConfirmationPropertiesFromQuote(
            response,
            isStxEnabled,
            getAccountHardwareType(plan.account),
            location,
            abTests,
            activeAbTests,
            tokenSecurityTypeDestination,
            batchSellTrades,
            batchId,
          ),
          ...(inputPrimaryDenomination && { input_primary_denomination: inputPrimaryDenomination }),
        });
      }
      for (const key of keys) void this.#noteRecipient(key);
      await flush();
      context.checkOpen();
      const trace_ = getTraceParams(quoteResponses[0]!, isStxEnabled);
      const trade = await trace(trace_, () => carryOut(context, plan, keys as [string, ...string[]]));
      if (plan.kind === 'intent' || plan.kind === 'moxel') {
        this.#reportSubmitted(trade.id, trade.id);
        this.#startPolling(trade.id);
      }
      return trade;
    } catch (error) {
      // The next run finds out what was sent.
      if (this.#isDestroyed) throw error;
      for (const key of keys) this.#failUnsent(key, error);
      throw error;
    } finally {
      close();
      for (const mark of [...marks, ...keys]) this.#underWay.delete(mark);
    }
  }

  submitIntent({
    quoteResponse,
    accountAddress,
    location,
    abTests,
    activeAbTests,
    tokenSecurityTypeDestination,
    inputPrimaryDenomination,
    isStxEnabled = false,
    quotesReceivedContext,
  }: SubmitOptions & {
    quoteResponse: AnyQuote;
    inputPrimaryDenomination?: InputPrimaryDenomination;
  }): Promise<SubmittedTrade> {
    return this.submitTx(
      accountAddress,
      quoteResponse,
      isStxEnabled,
      quotesReceivedContext,
      location,
      abTests,
      activeAbTests,
      tokenSecurityTypeDestination,
      undefined,
      inputPrimaryDenomination,
    );
  }

  /** Sells several tokens, with the transactions that the bridge controller has fetched. */
  submitBatchSell({
    accountAddress,
    quoteResponses,
    isStxEnabled = false,
    quotesReceivedContext,
    location,
    abTests,
    activeAbTests,
    tokenSecurityTypeDestination,
  }: SubmitOptions & { quoteResponses: (AnyQuote | null | undefined)[] }): Promise<SubmittedTrade> {
    const { batchSellTrades } = this.messenger.call('BridgeController:getState');
    return this.submitTx(
      accountAddress,
      quoteResponses.filter((response): response is AnyQuote => Boolean(response)),
      isStxEnabled,
      quotesReceivedContext,
      location,
      abTests,
      activeAbTests,
      tokenSecurityTypeDestination,
      batchSellTrades,
    );
  }

  /** Follows a trade that was sent elsewhere in the app. */
  startPollingForBridgeTxStatus(request: StartPollingRequest): void {
    const { bridgeTxMeta, quoteResponse, accountAddress, ...details } = request;
    if (!bridgeTxMeta?.id) throw new Error('Cannot start polling: bridgeTxMeta.id is required for polling');
    const { id, hash } = bridgeTxMeta;
    this.#addItem(id, getOriginalQuote(quoteResponse), {
      srcTxHash: hash,
      ...details,
      account: accountAddress,
      actionId: bridgeTxMeta.actionId ?? id,
    });
    this.#changeItem(id, { txMetaId: id, originalTransactionId: id });
    this.#startPolling(id);
  }

  restartPollingForFailedAttempts({ txMetaId, txHash }: { txMetaId?: string; txHash?: string }): void {
    if (!txMetaId && !txHash) throw new Error('Either txMetaId or txHash must be provided');
    const { txHistory } = this.state;
    const key = txMetaId
      ? Object.keys(txHistory).find((candidate) => candidate === txMetaId)
      : Object.keys(txHistory).find((candidate) => txHistory[candidate]?.status.srcChain.txHash === txHash);
    const item = key === undefined ? undefined : txHistory[key];
    if (key === undefined || !item) {
      const sought = txMetaId ? `txMetaId: ${txMetaId}` : `txHash: ${txHash}`;
      throw new Error(`No bridge transaction history found for ${sought}`);
    }
    const retry_attempts = item.attempts?.counter ?? 0;
    this.#changeItem(key, { attempts: undefined });
    if (!this.#isWorthPolling(item) || this.#polls.has(key)) return;
    this.#startPolling(key);
    this.#trackItem(UnifiedSwapBridgeEventName.PollingStatusUpdated, key, {
      polling_status: PollingStatus.ManuallyRestarted,
      retry_attempts,
    });
  }

  /** Deletes all trades, or those of an account on the selected chain. */
  wipeBridgeStatus({ address, ignoreNetwork }: { address: string; ignoreNetwork: boolean }): void {
    const chainId = ignoreNetwork ? undefined : formatChainIdToCaip(getSelectedChainId(this.messenger));
    this.#forget(
      (item) => ignoreNetwork || (isOfAccount(item, address) && formatChainIdToCaip(item.quote.srcChainId) === chainId),
    );
  }

  /**
   * The transaction ids of an account's trades whose money is still to arrive: transfers between chains, and orders
   * that others can fill. Includes the approvals for them.
   */
  listUnderWay(address: string): string[] {
    const isUnderWay = (item: BridgeHistoryItem) =>
      isPending(item) && (isOpenOrder(item) || (isCrossChainItem(item) && !this.#isOld(item)));
    return Object.values(this.state.txHistory)
      .filter((item) => isOfAccount(item, address) && isUnderWay(item))
      .flatMap(({ approvalTxId = [], txMetaId = [] }) => [approvalTxId, txMetaId].flat());
  }

  /** Deletes an account's trades on every chain, except those whose transaction is still listed. */
  wipeAccount(address: string): void {
    const transactions = getTransactions(this.messenger);
    const listed = transactions.flatMap((record) => findHistoryOf(record, this.state.txHistory, transactions).keys);
    this.#forget((item, key) => isOfAccount(item, address) && !listed.includes(key));
  }

  resetState(): void {
    this.#forget(() => true);
    this.update(() => DEFAULT_BRIDGE_STATUS_CONTROLLER_STATE);
  }

  getBridgeHistoryItemByTxMetaId(txMetaId: string): BridgeHistoryItem | undefined {
    const { txHistory } = this.state;
    return txHistory[txMetaId] ?? Object.values(txHistory).find((item) => item.txMetaId === txMetaId);
  }

  #addItem(key: string, response: QuoteResponse, details: SubmissionDetails): void {
    this.update((state) => {
      state.txHistory[key] = createHistoryItem(response, details) as (typeof state.txHistory)[string];
    });
  }

  /**
   * Stores the recipient's balance before the trade. The trade does not wait for it: without it, only a named
   * transaction shows the arrival.
   */
  async #noteRecipient(actionId: string): Promise<void> {
    const find = () => Object.entries(this.state.txHistory).find(([, item]) => item.actionId === actionId) ?? [];
    const [, trade] = find();
    if (!trade || !isCrossChainItem(trade)) return;
    const recipientHad = await noteRecipient(this.messenger, trade).catch(() => undefined);
    const [key, item] = find();
    // A balance that was read after sending may already include the payment.
    if (key && recipientHad && !item?.status.srcChain.txHash) this.#changeItem(key, { recipientHad });
  }

  /** Returns the item's new key. An item that was deleted meanwhile is not restored. */
  #changeItem(key: string, change: Partial<BridgeHistoryItem>, newKey = key): string {
    if (!this.state.txHistory[key]) return newKey;
    this.update((state) => {
      const item = { ...state.txHistory[key], ...change } as (typeof state.txHistory)[string];
      delete state.txHistory[key];
      state.txHistory[newKey] = item;
    });
    return newKey;
  }

  #forget(isForgotten: (item: BridgeHistoryItem, key: string) => boolean): void {
    const keys = Object.entries(this.state.txHistory).flatMap(([key, item]) => (isForgotten(item, key) ? [key] : []));
    for (const key of keys) {
      this.#stopPolling(key);
      this.#quoteStatusManager.forget(this.state.txHistory[key]?.txMetaId ?? key);
    }
    this.update((state) => {
      for (const key of keys) delete state.txHistory[key];
    });
  }

  /** Handles a submission that threw an error. If the trade was sent nevertheless, it is still followed. */
  #failUnsent(actionId: string, error: unknown): void {
    const entry = Object.entries(this.state.txHistory).find(([, item]) => item.actionId === actionId);
    if (!entry) return;
    const [key, item] = entry;
    const record = findTradeRecord(key, item, getTransactions(this.messenger));
    if (record && !hasEndedWithoutEffect(record)) return;
    // It is unknown whether the trade failed. If it was sent, the account's own history shows it.
    if (error instanceof UncertainTradeError) this.#forget((other) => other === item);
    else this.#finishWithFailure(key, toErrorMessage(error));
  }

  #resumeItem(key: string, item: BridgeHistoryItem): void {
    const { quote, status, intentOrder } = item;
    if (intentOrder || isNonEvmChainId(quote.srcChainId)) {
      if (this.#isWorthPolling(item)) this.#startPolling(key);
      return;
    }
    const record = findTradeRecord(key, item, getTransactions(this.messenger));
    if (quote.intent && (!record || record.status === TransactionStatus.submitted)) {
      // An order is posted only after its id was stored, so this one never was.
      if (record) this.#endOrderRecord(record.id, { ...status, status: StatusTypes.FAILED });
      this.#finishWithFailure(key, 'The order was never sent');
      return;
    }
    if (record) {
      // Catches up on the events that came before the app was ready.
      this.#onTransactionStatus(record);
      return;
    }
    // The app ended before the trade was created, so at most an approval was sent.
    if (!status.srcChain.txHash && !item.txMetaId) this.#finishWithFailure(key, 'The trade was never sent');
    else if (this.#isWorthPolling(item)) this.#startPolling(key);
  }

  #onTransactionStatus(record: TransactionMeta | undefined): void {
    if (!record) return;
    const transactions = getTransactions(this.messenger);
    const { keys, isApproval } = findHistoryOf(record, this.state.txHistory, transactions);
    if (!isCrossChainTx(record.type) && keys.length === 0) return;
    if (record.status === TransactionStatus.submitted) {
      if (!isApproval && record.hash) for (const key of keys) this.#noteSourceHash(key, record.hash, record.id);
    } else if (record.status === TransactionStatus.confirmed) {
      if (!isApproval) this.#onConfirmed(record, keys);
    } else if (hasEndedWithoutEffect(record)) {
      this.#onEndedWithoutEffect(record, keys, isApproval);
    }
  }

  #noteSourceHash(key: string, hash: string, recordId: string): void {
    this.#setSourceHash(key, hash);
    this.#reportSubmitted(key, recordId);
  }

  #reportSubmitted(key: string, recordId: string): void {
    const item = this.state.txHistory[key];
    if (!item) return;
    const { quote, quoteId = quote.requestId, status } = item;
    const { txHash: srcTxHash } = status.srcChain;
    this.#quoteStatusManager.reportSubmitted(recordId, { quoteId, srcChainId: quote.srcChainId, srcTxHash });
  }

  #setSourceHash(key: string, txHash: string | undefined): void {
    const item = this.state.txHistory[key];
    if (!item || !txHash) return;
    const { status } = item;
    this.#changeItem(key, { status: { ...status, srcChain: { ...status.srcChain, txHash } } });
  }

  #onConfirmed(record: TransactionMeta, keys: string[]): void {
    const { id, hash, chainId, type } = record;
    for (const key of keys) this.#setSourceHash(key, hash);
    const transfers = keys.filter((key) => isCrossChainItem(this.state.txHistory[key]!));
    const swaps = keys.filter((key) => !transfers.includes(key));
    // A sped-up transaction has a type of its own, so the history item tells whether it is a swap.
    if (type === TransactionType.swap || hasNestedSwapTransactions(record) || swaps.length > 0) {
      const quotes = swaps.map((key) => this.state.txHistory[key]!.quote);
      const amounts = shareReceivedAmount(quotes, record);
      for (const [index, key] of swaps.entries()) this.#completeStatus(key, amounts[index]);
      for (const key of swaps) if (hash) this.#noteSourceHash(key, hash, id);
      this.#quoteStatusManager.reportFinalised(id, true, chainId, hash);
      for (const key of swaps) this.#trackItem(UnifiedSwapBridgeEventName.Completed, key);
    }
    for (const key of transfers) {
      if (hash) this.#noteSourceHash(key, hash, id);
      if (this.#isWorthPolling(this.state.txHistory[key]!)) this.#startPolling(key);
    }
  }

  #completeStatus(key: string, amount: string | undefined): void {
    const item = this.state.txHistory[key];
    if (!item) return;
    const destChain = amount ? { chainId: item.quote.destChainId, ...item.status.destChain, amount } : undefined;
    const status: StatusResponse = { ...item.status, status: StatusTypes.COMPLETE, ...(destChain && { destChain }) };
    this.#changeItem(key, { status, completionTime: Date.now() });
  }

  #onEndedWithoutEffect(record: TransactionMeta, keys: string[], isApproval: boolean): void {
    const replacement = findReplacement(record, getTransactions(this.messenger));
    if (replacement) {
      for (const key of keys) {
        if (isApproval) this.#changeItem(key, { approvalTxId: replacement.id });
        else this.#moveToReplacement(key, replacement);
      }
      if (!isApproval && keys.length > 0) this.#onTransactionStatus(replacement);
      return;
    }
    const { id, chainId, hash, error, status } = record;
    const message = [`Transaction ${status}`, error?.message].filter(Boolean).join('. ');
    for (const key of keys) {
      if (isPending(this.state.txHistory[key]!)) this.#finishWithFailure(key, message);
    }
    if (!isApproval) this.#quoteStatusManager.reportFinalised(id, false, chainId, hash);
    if (keys.length > 0) return;
    const account = getAccountByAddress(this.messenger, record.txParams.from);
    this.#track(UnifiedSwapBridgeEventName.Failed, getEVMTxPropertiesFromTransactionMeta(record, account));
  }

  #moveToReplacement(key: string, { id }: TransactionMeta): void {
    const item = this.state.txHistory[key];
    if (!item) return;
    this.#stopPolling(key);
    const isKeyedByRecord = key === item.txMetaId;
    this.#changeItem(key, { txMetaId: id }, isKeyedByRecord ? id : key);
  }

  #finishWithFailure(key: string, error_message: string): void {
    const item = this.state.txHistory[key];
    if (!item || !isPending(item)) return;
    this.#stopPolling(key);
    const status: StatusResponse = { ...item.status, status: StatusTypes.FAILED };
    this.#changeItem(key, { status, completionTime: Date.now() });
    this.#trackItem(UnifiedSwapBridgeEventName.Failed, key, { error_message });
  }

  #isWorthPolling(item: BridgeHistoryItem): boolean {
    const hasOtherSide = isCrossChainItem(item) || item.intentOrder || isNonEvmChainId(item.quote.srcChainId);
    return isPending(item) && Boolean(hasOtherSide);
  }

  /** Old trades may have ended while the wallet was closed, so that one answer after each unlock is enough. */
  #isOld({ startTime }: BridgeHistoryItem): boolean {
    return !isYoungerThan(getMaxPendingHistoryItemAgeMs(this.messenger), startTime);
  }

  #startPolling(key: string): void {
    if (this.#polls.has(key) || !this.state.txHistory[key]) return;
    // Set this first: the first request starts at once, and may already be the last.
    this.#polls.set(key, Symbol());
    this.#polls.set(
      key,
      this.#poller.startPolling(() => this.#poll(key)),
    );
  }

  #stopPolling(key: string): void {
    const token = this.#polls.get(key);
    if (token) this.#poller.stopPollingByPollingToken(token);
    this.#polls.delete(key);
  }

  async #poll(key: string): Promise<void> {
    const item = this.state.txHistory[key];
    if (!item || !this.#isWorthPolling(item)) {
      this.#stopPolling(key);
      return;
    }
    try {
      const status = item.intentOrder ? await this.#askForOrder(item) : await this.#askForTransfer(key, item);
      const latest = this.state.txHistory[key];
      if (!latest || !isPending(latest)) this.#stopPolling(key);
      else if (status) this.#applyStatus(key, latest, status);
      if (this.#isOld(item)) this.#stopPolling(key);
    } catch {
      const latest = this.state.txHistory[key];
      const counter = (latest?.attempts?.counter ?? 0) + 1;
      this.#changeItem(key, { attempts: { counter } });
      if (counter < MAX_ATTEMPTS) return;
      // Without an answer the trade stays pending, until polling is restarted.
      this.#stopPolling(key);
      this.#trackItem(UnifiedSwapBridgeEventName.PollingStatusUpdated, key, {
        polling_status: PollingStatus.MaxPollingReached,
        retry_attempts: counter,
      });
    }
  }

  #applyStatus(key: string, item: BridgeHistoryItem, answer: StatusResponse): void {
    const { srcChain } = item.status;
    const txHash = srcChain.txHash ?? answer.srcChain.txHash;
    const status: StatusResponse = {
      status: answer.status,
      // The wallet knows the source transaction better than the service.
      srcChain: { ...srcChain, ...(txHash && { txHash }) },
      destChain: answer.destChain,
      ...(answer.refund && { refund: answer.refund }),
    };
    const isEnd = status.status === StatusTypes.COMPLETE || status.status === StatusTypes.FAILED;
    this.#changeItem(key, { status, attempts: undefined, ...(isEnd && { completionTime: Date.now() }) });
    if (!isEnd) return;
    this.#stopPolling(key);
    const isComplete = status.status === StatusTypes.COMPLETE;
    const { quote, txMetaId = key, intentOrder } = item;
    if (intentOrder) this.#endOrderRecord(txMetaId, status);
    this.#quoteStatusManager.reportFinalised(txMetaId, isComplete, String(quote.srcChainId), txHash);
    if (isComplete && isCrossChainItem(item)) {
      this.messenger.publish(
        'BridgeStatusController:destinationTransactionCompleted',
        quote.destAsset.assetId as CaipAssetType,
      );
    }
    this.#trackItem(isComplete ? UnifiedSwapBridgeEventName.Completed : UnifiedSwapBridgeEventName.Failed, key);
  }

  async #askForTransfer(key: string, item: BridgeHistoryItem): Promise<StatusResponse | undefined> {
    const { quote, quoteId, status } = item;
    const srcTxHash = status.srcChain.txHash;
    if (!srcTxHash) {
      // If the hash never reached the wallet, only the back end can know the trade.
      const { response, error } = await this.#quoteStatusApi.getQuoteStatus(quoteId ?? quote.requestId);
      if (error) throw error;
      // The chain has not confirmed a refund that is named here.
      return response?.submittedTx && { ...response.submittedTx, refund: undefined };
    }
    const answer = await this.#submission.transferApi.getTransferStatus({
      bridgeId: quote.bridgeId,
      srcChainId: String(quote.srcChainId),
      destChainId: String(quote.destChainId),
      srcTxHash,
      requestId: quote.requestId,
    });
    const { refund, ...reported } = answer;
    const { srcChain, destChain } = reported;
    const isOther =
      (srcChain.txHash && !isSameHash(srcChain.txHash, srcTxHash)) ||
      (destChain && formatChainIdToCaip(destChain.chainId) !== formatChainIdToCaip(quote.destChainId));
    if (isOther) throw new Error('The service tells of another transfer');
    const isFailed = reported.status === StatusTypes.FAILED;
    if (!isFailed && reported.status !== StatusTypes.COMPLETE) return reported;
    const payout = isFailed
      ? await this.#findDeniedPayout(item, destChain?.txHash)
      : await this.#findPayout(item, destChain?.txHash);
    if (payout && payout !== 'untold') {
      const arrived = { chainId: quote.destChainId, ...destChain, ...payout };
      return { ...reported, status: StatusTypes.COMPLETE, destChain: arrived };
    }
    if (!isFailed) return payout && reported;
    if (await hasComeBack(this.messenger, refund?.txHash, item).catch(() => false)) return answer;
    return this.#isFailureFinal(key, item) ? reported : undefined;
  }

  async #findPayout(
    item: BridgeHistoryItem,
    txHash: string | undefined,
    { isDenied = false } = {},
  ): ReturnType<typeof findPayout> {
    const takeArrival = (arrived: bigint) => this.#takeArrival(item, arrived, isDenied);
    const payout = await findPayout(this.messenger, txHash, item, takeArrival);
    if (payout === 'untold' || !payout?.amount) return payout;
    return BigInt(payout.amount) < this.#sumPromisedBy(txHash, item) ? undefined : payout;
  }

  /** A payment may arrive despite the reported failure. */
  async #findDeniedPayout(item: BridgeHistoryItem, txHash: string | undefined): ReturnType<typeof findPayout> {
    // After a time, or once the trade is shown as failed, the user may get the same amount in another way, so the
    // balance says nothing.
    if (!txHash && (hasFailed(item) || this.#isOld(item))) return undefined;
    return this.#findPayout(item, txHash, { isDenied: true }).catch((error) => {
      // After the last attempt there is only the service's report.
      if ((item.attempts?.counter ?? 0) < MAX_ATTEMPTS - 1) throw error;
      return undefined;
    });
  }

  /**
   * Whether the money never left, or had enough time to arrive. If the trade were shown as failed before, the user
   * would trade again and pay the fees twice.
   */
  #isFailureFinal(key: string, item: BridgeHistoryItem): boolean {
    const { reportedFailedAt = correctedNow() } = item;
    if (!item.reportedFailedAt) this.#changeItem(key, { reportedFailedAt });
    const isOver = this.#isOld(item) || !isYoungerThan(CLAIM_LIMIT_MS, reportedFailedAt, correctedNow());
    return isOver || hasFailedToLeave(this.messenger, item);
  }

  /** Other trades that pay the same asset to the same account. */
  #listBeside(item: BridgeHistoryItem): BridgeHistoryItem[] {
    const describe = ({ account, quote, recipient = account }: BridgeHistoryItem) =>
      [recipient.toLowerCase(), quote.destAsset.assetId.toLowerCase()].join();
    return Object.values(this.state.txHistory).filter(
      (other) => other.actionId !== item.actionId && isCrossChainItem(other) && describe(other) === describe(item),
    );
  }

  /**
   * Counts arrived money for this trade. False if it is not enough after subtracting what other trades have received
   * since this one began. If the service denies the arrival, the money may also belong to another open trade.
   */
  #takeArrival(item: BridgeHistoryItem, arrived: bigint, isDenied: boolean): boolean {
    const taken = this.#listBeside(item).reduce((sum, other) => {
      const { actionId, completionTime = Date.now(), quote, status } = other;
      const hasArrived = status.status === StatusTypes.COMPLETE || this.#arrived.has(actionId);
      if (!hasArrived) return isDenied && isPending(other) ? sum + BigInt(quote.destTokenAmount) : sum;
      const isLater = completionTime >= item.startTime;
      return isLater ? sum + BigInt(status.destChain?.amount ?? quote.minDestTokenAmount) : sum;
    }, 0n);
    if (arrived - taken < BigInt(item.quote.minDestTokenAmount)) return false;
    this.#arrived.add(item.actionId);
    return true;
  }

  /**
   * The amount that a transaction must have paid out if several trades name it as their payout. Zero if only one
   * does.
   */
  #sumPromisedBy(txHash: string | undefined, { actionId }: BridgeHistoryItem): bigint {
    const items = Object.values(this.state.txHistory);
    const others = items.filter(({ status: { destChain, status }, ...item }) => {
      const isNamed = txHash && destChain?.txHash && isSameHash(destChain.txHash, txHash);
      return isNamed && status === StatusTypes.COMPLETE && item.actionId !== actionId;
    });
    if (others.length === 0) return 0n;
    const own = items.filter((item) => item.actionId === actionId);
    return [...others, ...own].reduce((sum, { quote }) => sum + BigInt(quote.minDestTokenAmount), 0n);
  }

  async #askForOrder(item: BridgeHistoryItem): Promise<StatusResponse | undefined> {
    const { quote, intentOrder, status } = item;
    const { id, protocol, validTo } = intentOrder!;
    const chainId = quote.srcChainId;
    // The signed order can be filled until it expires, whatever the service reports.
    const failOnceOver = async (): Promise<StatusResponse | undefined> =>
      (await hasTimePassed(this.messenger, chainId, validTo)) ? { ...status, status: StatusTypes.FAILED } : undefined;
    try {
      const order = await this.#submission.transferApi.getOrderStatus({ id, protocol, srcChainId: String(chainId) });
      if (order.status === IntentOrderStatus.OPEN) return undefined;
      if (order.status !== IntentOrderStatus.FILLED) return await failOnceOver();
      // Do not complete a trade only because the service says so.
      if (!(await hasPaidIn(this.messenger, order.txHash, item))) return undefined;
      return {
        status: StatusTypes.COMPLETE,
        srcChain: { chainId, txHash: order.txHash },
        destChain: { chainId, txHash: order.txHash, amount: order.amount },
      };
    } catch (error) {
      if (!(error instanceof HttpError && error.httpStatus === 404)) throw error;
      return failOnceOver();
    }
  }

  #endOrderRecord(id: string, { status, srcChain }: StatusResponse): void {
    const record = getTransactionMetaById(this.messenger, id);
    if (!record) return;
    const change: Partial<TransactionMeta> =
      status === StatusTypes.COMPLETE
        ? { status: TransactionStatus.confirmed, hash: srcChain.txHash as TransactionMeta['hash'] }
        : { status: TransactionStatus.failed, error: { message: 'The order was not filled' } };
    updateTransaction(this.messenger, record, change, 'An order has ended');
  }

  #getSlippage(): number | undefined {
    return this.messenger.call('BridgeController:getState').quoteRequest[0]?.slippage;
  }

  #trackItem(eventName: string, key: string, extra: Record<string, unknown> = {}): void {
    const item = this.state.txHistory[key];
    if (!item?.featureId || !ALLOWED_FEATURE_IDS_FOR_STATUS_EVENTS.includes(item.featureId)) return;
    const account = getAccountByAddress(this.messenger, item.account);
    const [trade, approval] = [item.txMetaId, item.approvalTxId].map((id) =>
      getTransactionMetaById(this.messenger, id),
    );
    this.#track(eventName, {
      ...getRequestParamFromHistory(item),
      ...getRequestMetadataFromHistory(item, account),
      ...getTradeDataFromHistory(item),
      ...getTxStatusesFromHistory(item),
      ...getFinalizedTxProperties(item, trade, approval),
      feature_id: item.featureId,
      ...(item.location && { location: item.location }),
      ...(item.abTests && Object.keys(item.abTests).length > 0 && { ab_tests: item.abTests }),
      ...(item.activeAbTests?.length && { active_ab_tests: item.activeAbTests }),
      ...extra,
    });
  }

  /** A failure in analytics must not affect a trade. */
  #track(eventName: string, properties: Record<string, unknown>): void {
    try {
      this.messenger.call('BridgeController:trackUnifiedSwapBridgeEvent', eventName, properties);
    } catch {
      // Ignored: see above.
    }
  }
}

const hasFailed = ({ status }: BridgeHistoryItem): boolean => status.status === StatusTypes.FAILED && !status.refund;

const isSameHash = (left: string, right: string) => left === right || (isHex(left) && isSameHex(left, right));

const toFee = ({ amount, asset: { assetId, decimals, symbol } }: NonNullable<BatchSellTradesResponse['fee']>) => ({
  amount,
  asset: { assetId, decimals, symbol },
});

/** Screens use another format, which contains the original quote. */
function getOriginalQuote(quote: AnyQuote): QuoteResponse {
  return 'original' in quote ? (quote.original as QuoteResponse) : (quote as QuoteResponse);
}
