import { errorCodes, isObject, toErrorMessage } from '@nembra/primitives';
import { toEventProperties } from '../analytics/toEventProperties';
import { PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import type { PredictHost } from '../host';
import type { PredictAnalyticsProperties, PredictTradeEvent } from './records';

const REFUSALS = ['user denied transaction signature', 'user rejected', 'user cancelled', 'user canceled'];

export function isUserCancelledTransactionError(error: unknown): boolean {
  if (isObject(error) && error.code === errorCodes.provider.userRejectedRequest) return true;
  const message = isObject(error) || error instanceof Error ? String((error as { message?: unknown }).message) : '';
  return REFUSALS.some((refusal) => message.toLowerCase().includes(refusal));
}

export type FlowMetric = {
  transactionType: string;
  status: PredictTradeStatus;
  amountUsd?: number;
  analyticsProperties?: PredictAnalyticsProperties;
  failureReason?: string;
};

/** Reports orders, and the payments for them. */
export class TradeReports {
  constructor(readonly host: PredictHost) {}

  trackPredictOrderEvent({ analyticsProperties, amountUsd, ...event }: PredictTradeEvent): void {
    const properties = toEventProperties({ ...analyticsProperties, ...event });
    this.host.trackEvent({
      event: 'PREDICT_TRADE_TRANSACTION',
      properties,
      ...(amountUsd !== undefined && { sensitiveProperties: { amount_usd: amountUsd } }),
    });
  }

  trackPredictFlowMetric({ transactionType, status, amountUsd, analyticsProperties, failureReason }: FlowMetric): void {
    const { BACKGROUND } = PredictEventValues.ENTRY_POINT;
    this.trackPredictOrderEvent({
      status,
      analyticsProperties: { entryPoint: BACKGROUND, ...analyticsProperties, transactionType },
      ...(amountUsd !== undefined && { amountUsd }),
      ...(status === PredictTradeStatus.FAILED && failureReason && { failureReason }),
    });
  }

  trackWalletCreation({ status, failureReason }: { status: 'succeeded' | 'failed'; failureReason?: string }): void {
    const transactionType = PredictEventValues.TRANSACTION_TYPE.QX_PREDICT_WALLET_CREATION;
    this.trackPredictFlowMetric({ transactionType, status, failureReason });
  }

  /** Returns true if the user rejected the request. */
  trackFlowSubmissionFailureMetric({ transactionType, error }: { transactionType: string; error: unknown }): boolean {
    const isCancelled = isUserCancelledTransactionError(error);
    const status = isCancelled ? PredictTradeStatus.CANCELLED : PredictTradeStatus.FAILED;
    this.trackPredictFlowMetric({ transactionType, status, failureReason: toErrorMessage(error) });
    return isCancelled;
  }
}
