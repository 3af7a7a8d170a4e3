import {
  BaseQuoteStatusUpdateErrorTypes,
  QuoteStatusBackendValues,
  QuoteStatusUpdateBackendOnChainMismatchTypes,
} from '@nembra/bridge-controller';
import { isYoungerThan } from '@nembra/controller-host';
import type { QuoteStatusRecord } from '../types';
import type { QuoteStatusApiService } from './QuoteStatusApiService';
import { canMove, isFinal, QuoteStatusState } from './states';

type QuoteStatusEntry = {
  status: {
    readonly state: QuoteStatusState;
    canTransitionTo(state: QuoteStatusState): boolean;
    transitionTo(state: QuoteStatusState): void;
  };
  acknowledgedState?: QuoteStatusState;
};

export type QuoteStatusManagerOptions = {
  api: QuoteStatusApiService;
  /** The stored records, so that unsent reports survive a restart. */
  read(): Record<string, QuoteStatusRecord>;
  write(id: string, record: QuoteStatusRecord | undefined): void;
  retryIntervalMs: number;
  maxAgeMs(): number;
  isReady(): boolean;
};

/** These refusals can be temporary: a node needs time to see a new transaction. */
const WORTH_ANOTHER_TRY: readonly string[] = [
  BaseQuoteStatusUpdateErrorTypes.INTERNAL_ERROR,
  QuoteStatusUpdateBackendOnChainMismatchTypes.TRANSACTION_NOT_FOUND,
];

/** A batch sells several tokens in one transaction, whose id is the key of the first quote only. */
const getFurtherId = (transactionId: string, quoteId: string): string => `${transactionId} ${quoteId}`;

/** Reports the results of submitted quotes until the back end has acknowledged them. */
export class QuoteStatusManager {
  readonly #options: QuoteStatusManagerOptions;
  readonly #underWay = new Set<string>();
  #retryTimer: ReturnType<typeof setInterval> | null = null;

  constructor(options: QuoteStatusManagerOptions) {
    this.#options = options;
  }

  /** Sends what an earlier run left unsent. */
  async processInitial(): Promise<void> {
    await this.#processAll(this.#ids());
    if (this.#hasPendingUpdates()) this.#ensureRetryTimerRunning();
  }

  reportSubmitted(
    transactionId: string,
    record: Pick<QuoteStatusRecord, 'quoteId' | 'srcChainId' | 'srcTxHash'>,
  ): void {
    const known = this.#idsOf(transactionId);
    if (known.some((id) => this.#options.read()[id]?.quoteId === record.quoteId)) return;
    const id = known.length === 0 ? transactionId : getFurtherId(transactionId, record.quoteId);
    const startTime = Date.now();
    const backendStatus = QuoteStatusBackendValues.SUBMITTED;
    this.#options.write(id, { ...record, state: QuoteStatusState.Submitted, backendStatus, startTime });
    this.#send(id);
  }

  /** Records that the transaction of one or more quotes has ended on chain. */
  reportFinalised(transactionId: string, isSuccess: boolean, _chainId: string, srcTxHash: string | undefined): void {
    const state = isSuccess ? QuoteStatusState.FinalisedSuccess : QuoteStatusState.FinalisedFailed;
    const backendStatus = isSuccess
      ? QuoteStatusBackendValues.FINALISED_SUCCESS
      : QuoteStatusBackendValues.FINALISED_FAILED;
    for (const id of this.#idsOf(transactionId)) {
      const record = this.#options.read()[id];
      if (!record || !canMove(record.state, state)) continue;
      this.#options.write(id, { ...record, srcTxHash: srcTxHash ?? record.srcTxHash, state, backendStatus });
      this.#send(id);
    }
  }

  forget(transactionId: string): void {
    for (const id of this.#idsOf(transactionId)) this.#options.write(id, undefined);
    this.#stopRetryTimerIfIdle();
  }

  stop(): void {
    this.#stopRetryTimer();
  }

  #send(id: string): void {
    this.#ensureRetryTimerRunning();
    void this.#processEntry(id);
  }

  #ids(): string[] {
    return Object.keys(this.#options.read());
  }

  #idsOf(transactionId: string): string[] {
    return this.#ids().filter((id) => id === transactionId || id.startsWith(getFurtherId(transactionId, '')));
  }

  #entry(id: string): QuoteStatusEntry | undefined {
    const { read, write } = this.#options;
    const record = read()[id];
    return (
      record && {
        acknowledgedState: record.acknowledgedState,
        status: {
          get state() {
            return read()[id]?.state ?? record.state;
          },
          canTransitionTo: (state) => canMove(read()[id]?.state ?? record.state, state),
          transitionTo: (state) => {
            const latest = read()[id];
            if (latest) write(id, { ...latest, state });
          },
        },
      }
    );
  }

  #isPending(id: string): boolean {
    const entry = this.#entry(id);
    return entry !== undefined && !isFinal(entry.status.state) && entry.status.state !== entry.acknowledgedState;
  }

  #hasPendingUpdates(): boolean {
    return this.#ids().some((id) => this.#isPending(id));
  }

  async #processRetries(): Promise<void> {
    if (!this.#options.isReady()) return;
    const ids = this.#ids();
    if (this.#hasPendingUpdates()) await this.#processAll(ids);
    else this.#stopRetryTimer();
  }

  async #processAll(ids: string[]): Promise<void> {
    for (const id of ids) await this.#processEntry(id);
  }

  async #processEntry(id: string): Promise<void> {
    const record = this.#options.read()[id];
    if (!record || !this.#isPending(id) || this.#underWay.has(id)) return;
    if (!isYoungerThan(this.#options.maxAgeMs(), record.startTime)) {
      this.#markCompleted(id, QuoteStatusState.Expired);
      return;
    }
    this.#underWay.add(id);
    const { quoteId, srcChainId, srcTxHash, backendStatus, state } = record;
    const request = { quoteId, srcChainId, srcTxHash, status: backendStatus };
    const outcome = await this.#options.api.updateQuoteStatus(request);
    this.#underWay.delete(id);
    const latest = this.#options.read()[id];
    if (!latest || outcome.type === 'failed') return;
    if (outcome.type === 'refused') {
      if (!WORTH_ANOTHER_TRY.includes(outcome.response?.type ?? '')) this.#markCompleted(id, QuoteStatusState.Expired);
      return;
    }
    this.#options.write(id, { ...latest, acknowledgedState: state });
    // The trade may have ended meanwhile, which must be reported too.
    if (latest.state !== state) await this.#processEntry(id);
    else if (state !== QuoteStatusState.Submitted) this.#markCompleted(id);
  }

  #markCompleted(id: string, state?: QuoteStatusState): void {
    const status = this.#entry(id)?.status;
    if (state && status?.canTransitionTo(state)) status.transitionTo(state);
    if (status?.canTransitionTo(QuoteStatusState.Completed)) status.transitionTo(QuoteStatusState.Completed);
    this.#stopRetryTimerIfIdle();
  }

  #ensureRetryTimerRunning(): void {
    this.#retryTimer ??= setInterval(() => void this.#processRetries(), this.#options.retryIntervalMs);
  }

  #stopRetryTimerIfIdle(): void {
    if (!this.#hasPendingUpdates()) this.#stopRetryTimer();
  }

  #stopRetryTimer(): void {
    if (this.#retryTimer !== null) clearInterval(this.#retryTimer);
    this.#retryTimer = null;
  }
}
