/*
 * Tracks each attempt to buy from its start until an end event is reported, and passes both to the
 * shared trade reports. The details given at the start are kept under a new id, so later events
 * can be filled in from the attempt alone. An attempt kept for retry is also found by account,
 * which lets a cancellation end it without knowing its id.
 */
import { MAX_TRACKED_PREDICT_BUY_TERMINALS, PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import type { PredictBuyAttempt, PredictTradeEvent, StartPredictBuyAttemptParams } from './records';
import type { TradeReports } from './TradeReports';

type TrackedBuyAttempt = Omit<StartPredictBuyAttemptParams, 'amountUsd' | 'paymentMethod'> & {
  attempt: PredictBuyAttempt;
  address: string;
};

/** Reports one start and one end for each attempt to buy. */
export class BuyAttempts {
  readonly #attempts = new Map<string, TrackedBuyAttempt>();
  /** By account, the attempt whose order failed in a way that the user can retry. */
  readonly #retryableIds = new Map<string, string>();
  /**
   * Ids whose end was reported, so that a second end for the same attempt is ignored.
   */
  readonly #ended = new Set<string>();

  constructor(readonly reports: TradeReports) {}

  start(address: string, { amountUsd, paymentMethod, ...details }: StartPredictBuyAttemptParams): PredictBuyAttempt {
    const attempt = { attemptId: createOrderId(), amountUsd, paymentMethod };
    // The address is kept in lowercase because #retryableIds is keyed by it and cancelRetryable
    // looks it up that way.
    this.#attempts.set(attempt.attemptId, { ...details, attempt, address: address.toLowerCase() });
    this.reports.trackPredictOrderEvent({ status: PredictTradeStatus.ATTEMPT_STARTED, ...details, ...attempt });
    return attempt;
  }

  keepForRetry(attemptId: string): void {
    const tracked = this.#attempts.get(attemptId);
    if (tracked) this.#retryableIds.set(tracked.address, attemptId);
  }

  cancelRetryable(address: string, failureReason: string): boolean {
    const tracked = this.#attempts.get(this.#retryableIds.get(address.toLowerCase()) ?? '');
    if (!tracked) return false;
    this.end({
      ...this.describe(tracked.attempt),
      status: PredictTradeStatus.CANCELLED,
      failureStage: PredictEventValues.FAILURE_STAGE.ORDER,
      failureCategory: PredictEventValues.FAILURE_CATEGORY.USER_REJECTED,
      failureReason,
    });
    return true;
  }

  /** What every event of an attempt contains. */
  describe(attempt: PredictBuyAttempt): Omit<PredictTradeEvent, 'status'> & { attemptId: string } {
    // After the attempt has ended, nothing is found here and only the fields of the argument
    // remain.
    const { address: _, attempt: __, ...details } = this.#attempts.get(attempt.attemptId) ?? {};
    return { ...details, ...attempt } as PredictTradeEvent & { attemptId: string };
  }

  end(event: PredictTradeEvent & { attemptId: string }): void {
    const { attemptId } = event;
    if (this.#ended.has(attemptId)) return;
    this.#ended.add(attemptId);
    // A Set iterates in insertion order, so its first value is the oldest id.
    if (this.#ended.size > MAX_TRACKED_PREDICT_BUY_TERMINALS) this.#ended.delete(this.#ended.values().next().value!);
    const tracked = this.#attempts.get(attemptId);
    // A newer attempt may hold the account's entry by now, and that one must stay.
    if (tracked && this.#retryableIds.get(tracked.address) === attemptId) this.#retryableIds.delete(tracked.address);
    this.#attempts.delete(attemptId);
    this.reports.trackPredictOrderEvent(event);
  }
}

const createOrderId = () => `order-${crypto.getRandomValues(new Uint32Array(3)).join('-')}`;
