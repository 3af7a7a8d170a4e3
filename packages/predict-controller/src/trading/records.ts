import type { Json } from '@nembra/primitives';
import type { PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import type { OrderType } from '../constants';
import type { OrderPreview } from '../types/account';

type ValueOf<Group extends keyof typeof PredictEventValues> =
  (typeof PredictEventValues)[Group][keyof (typeof PredictEventValues)[Group]];

/** Where and about what the user decided, as the reports tell it. */
export type PredictAnalyticsProperties = {
  marketId?: string;
  marketTitle?: string;
  marketCategory?: string;
  entryPoint?: string;
  transactionType?: string;
  [name: string]: Json | undefined;
};
export type ActiveAbTests = Json[];

/** One try to buy, from the press to its end. */
export type PredictBuyAttempt = {
  attemptId: string;
  /** In dollars, here and below. */
  amountUsd: number;
  paymentMethod: ValueOf<'PAYMENT_METHOD'>;
};
export type StartPredictBuyAttemptParams = Omit<PredictBuyAttempt, 'attemptId'> & {
  analyticsProperties?: PredictAnalyticsProperties;
  sharePrice?: number;
  orderType?: OrderType;
  activeAbTests?: ActiveAbTests;
};

export type PredictTradeEvent = Partial<Omit<StartPredictBuyAttemptParams, 'amountUsd'>> & {
  status: PredictTradeStatus;
  amountUsd?: number;
  attemptId?: string;
  failureStage?: string;
  failureCategory?: string;
  failureReason?: string;
  paymentTokenAddress?: string;
  paymentTokenSymbol?: string;
};

export type PlacePredictOrderParams = {
  preview: OrderPreview;
  analyticsProperties?: PredictAnalyticsProperties;
  attempt?: PredictBuyAttempt;
  /** Of the payment that brings the money for the order. It is placed once that has arrived. */
  transactionId?: string;
};
/** Amounts are what was really filled: dollars and shares for a purchase, the other way round for a sale. */
export type PredictOrderResult =
  | { status: 'success'; spentAmount: number; receivedAmount: number }
  | { status: 'depositing' }
  | { status: 'error'; error: string };

/** A request that waits for the user on the confirmation screen. */
export type StartedTransaction = { batchId: string; transactionId: string };
export type PayWithAnyTokenResult = { success: true; response: StartedTransaction } | { success: false; error: string };
