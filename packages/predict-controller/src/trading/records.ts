import type { Json } from '@nembra/primitives';
import type { PredictEventValues, PredictTradeStatus } from '../analytics/vocabulary';
import type { OrderType } from '../constants';
import type { OrderPreview } from '../types/account';

type ValueOf<Group extends keyof typeof PredictEventValues> =
  (typeof PredictEventValues)[Group][keyof (typeof PredictEventValues)[Group]];

/** Where the user started an action, and for which market, as reported in events. */
export type PredictAnalyticsProperties = {
  marketId?: string;
  marketTitle?: string;
  marketCategory?: string;
  entryPoint?: string;
  transactionType?: string;
  [name: string]: Json | undefined;
};
export type ActiveAbTests = Json[];

/** One attempt to buy, from the press of the button to its result. */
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
  /** What a purchase bets on, in the words of its sheet. */
  title?: string;
  analyticsProperties?: PredictAnalyticsProperties;
  attempt?: PredictBuyAttempt;
  /** The id of the payment for the order. The order is placed once the payment has arrived. */
  transactionId?: string;
};
/** Amounts are what was filled: dollars spent and shares received for a purchase, the reverse for a sale. */
export type PredictOrderResult =
  | { status: 'success'; spentAmount: number; receivedAmount: number }
  | { status: 'depositing' }
  | { status: 'error'; error: string };

/** A request that waits for the user on the confirmation screen. */
export type StartedTransaction = { batchId: string; transactionId: string };
export type PayWithAnyTokenResult = { success: true; response: StartedTransaction } | { success: false; error: string };
