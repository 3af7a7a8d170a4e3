import { BaseController, createProjectLogger } from '@nembra/controller-host';
import { ApprovalType, isEqualJson, type Json } from '@nembra/primitives';
import type { SignatureRequest } from '@nembra/signature-controller';
import { type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import type { CorvelControllerMessenger, CorvelControllerState, CoverageResult } from './types';

export const controllerName = 'CorvelController';
const log = createProjectLogger(controllerName);

const metadata = {
  coverageResults: { persist: true, includeInStateLogs: true, includeInDebugSnapshot: false, usedInUi: true },
  orderedTransactionHistory: {
    persist: true,
    includeInStateLogs: true,
    includeInDebugSnapshot: false,
    usedInUi: false,
  },
};

export const getDefaultCorvelControllerState = (): CorvelControllerState => ({
  coverageResults: {},
  orderedTransactionHistory: [],
});

const DEFAULT_TRANSACTION_HISTORY_LIMIT = 100;
const DEFAULT_COVERAGE_HISTORY_LIMIT = 10;
const SENT: readonly TransactionStatus[] = [TransactionStatus.submitted, TransactionStatus.confirmed];

export type CorvelControllerOptions = {
  messenger: CorvelControllerMessenger;
  state?: Partial<CorvelControllerState>;
  /** The number of requests to remember. */
  transactionHistoryLimit?: number;
  /** The number of results to keep for each request. */
  coverageHistoryLimit?: number;
  normalizeSignatureRequest?: (signatureRequest: SignatureRequest) => SignatureRequest;
  /** Whether the user allows the service to assess requests. */
  isEnabled?: () => boolean;
  /** Whether the service may get a report of what was sent. */
  mayReport?: () => boolean;
};

/**
 * Has every new request assessed while the user reads it. Nothing waits for the result, and a failure does not affect
 * the payment.
 */
export class CorvelController extends BaseController<
  typeof controllerName,
  CorvelControllerState,
  CorvelControllerMessenger
> {
  readonly #options: CorvelControllerOptions;

  constructor(options: CorvelControllerOptions) {
    const { messenger, state } = options;
    super({ name: controllerName, metadata, messenger, state: { ...getDefaultCorvelControllerState(), ...state } });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, ['checkCoverage', 'checkSignatureCoverage', 'clearState']);
    messenger.subscribe(
      'TransactionController:stateChange',
      (transactions: TransactionMeta[], previous: TransactionMeta[] | undefined) =>
        this.#onTransactions(transactions, previous),
      ({ transactions }) => transactions,
    );
    messenger.subscribe(
      'SignatureController:stateChange',
      (requests: Record<string, SignatureRequest>, previous: Record<string, SignatureRequest> | undefined) =>
        this.#onSignatureRequests(requests, previous),
      ({ signatureRequests }) => signatureRequests,
    );
    messenger.subscribe('SignatureController:signed', (request, signature) => {
      this.#logSignature(request, signature).catch((error) => log('Error logging signature:', error));
    });
  }

  async checkCoverage(txMeta: TransactionMeta): Promise<CoverageResult> {
    const coverageId = this.#getLatestCoverageId(txMeta.id);
    const result = await this.messenger.call('CorvelApiService:checkCoverage', { txMeta, coverageId });
    this.#addCoverageResult(txMeta.id, result);
    return result;
  }

  async checkSignatureCoverage(given: SignatureRequest): Promise<CoverageResult> {
    const signatureRequest = this.#options.normalizeSignatureRequest?.(given) ?? given;
    const coverageId = this.#getLatestCoverageId(given.id);
    const request = { signatureRequest, coverageId };
    const result = await this.messenger.call('CorvelApiService:checkSignatureCoverage', request);
    this.#addCoverageResult(given.id, result);
    return result;
  }

  /** Deletes all data before another wallet replaces this one. */
  clearState(): void {
    this.update(getDefaultCorvelControllerState);
  }

  #onTransactions(transactions: TransactionMeta[], previous: TransactionMeta[] | undefined): void {
    if (transactions === previous || this.#options.isEnabled?.() === false) return;
    const before = new Map(previous?.map((transaction) => [transaction.id, transaction]));
    for (const transaction of transactions) {
      const old = before.get(transaction.id);
      if (old === transaction) continue;
      // Without an earlier list to compare with, only unapproved transactions count as new.
      const isNew = !old && (previous !== undefined || transaction.status === TransactionStatus.unapproved);
      const hasOtherEffect =
        old?.simulationData !== undefined &&
        !isEqualJson(old.simulationData as Json, (transaction.simulationData ?? null) as Json);
      if (!SENT.includes(transaction.status) && (isNew || hasOtherEffect)) {
        this.checkCoverage(transaction).catch((error) => log('Error checking coverage:', error));
      }
      const isSubmitted = transaction.status === TransactionStatus.submitted && old?.status !== transaction.status;
      if (isSubmitted && previous !== undefined) {
        this.#logTransaction(transaction).catch((error) => log('Error logging transaction:', error));
      }
    }
  }

  #onSignatureRequests(
    requests: Record<string, SignatureRequest>,
    previous: Record<string, SignatureRequest> | undefined,
  ): void {
    if (this.#options.isEnabled?.() === false) return;
    for (const request of Object.values(requests)) {
      if (previous?.[request.id]) continue;
      this.checkSignatureCoverage(request).catch((error) => log('Error checking coverage:', error));
    }
  }

  async #logSignature(signatureRequest: SignatureRequest, signature: string): Promise<void> {
    if (this.#options.isEnabled?.() === false || !this.#mayReport()) return;
    if (!isForContract(signatureRequest)) return;
    const status = this.#getCoverageShownStatus(signatureRequest.id);
    await this.messenger.call('CorvelApiService:logSignature', { signatureRequest, signature, status });
  }

  async #logTransaction(txMeta: TransactionMeta): Promise<void> {
    const { id, hash: transactionHash, rawTx: rawTransactionHex } = txMeta;
    if (!transactionHash) throw new Error('Transaction hash not found');
    if (!rawTransactionHex) throw new Error('Raw transaction hex not found');
    if (!this.#mayReport()) return;
    const status = this.#getCoverageShownStatus(id);
    const request = { txMeta, transactionHash, rawTransactionHex, status };
    await this.messenger.call('CorvelApiService:logTransaction', request);
  }

  #mayReport(): boolean {
    return this.#options.mayReport?.() ?? true;
  }

  #getLatestCoverageId(id: string): string | undefined {
    return this.state.coverageResults[id]?.results[0]?.coverageId;
  }

  #getCoverageShownStatus(id: string): string {
    return this.state.coverageResults[id]?.results[0]?.status ?? 'unknown';
  }

  #addCoverageResult(id: string, result: CoverageResult): void {
    const known = this.#getLatestCoverageId(id);
    if (known && known !== result.coverageId) throw new Error('Coverage ID has changed');
    const {
      transactionHistoryLimit = DEFAULT_TRANSACTION_HISTORY_LIMIT,
      coverageHistoryLimit = DEFAULT_COVERAGE_HISTORY_LIMIT,
    } = this.#options;
    this.update((state) => {
      const isNew = !state.coverageResults[id];
      const results = [result, ...(state.coverageResults[id]?.results ?? [])].slice(0, coverageHistoryLimit);
      state.coverageResults[id] = { results };
      if (!isNew) return undefined;
      const history = [id, ...state.orderedTransactionHistory];
      for (const oldId of history.slice(transactionHistoryLimit)) delete state.coverageResults[oldId];
      state.orderedTransactionHistory = history.slice(0, transactionHistoryLimit);
      return undefined;
    });
  }
}

/**
 * Whether a contract can act on the signature. Anyone with another one could sign in to a site as the user, or make the
 * key that the site makes from it.
 */
const isForContract = (request: SignatureRequest): boolean =>
  request.type === ApprovalType.EthSignTypedData &&
  request.version !== 'V1' &&
  Boolean(request.messageParams.data.domain.verifyingContract);
