import type { Hex } from '@nembra/primitives';
import type { OrderType } from '../constants';

export const PredictPositionStatus = { OPEN: 'open', REDEEMABLE: 'redeemable', WON: 'won', LOST: 'lost' } as const;
export type PredictPositionStatus = (typeof PredictPositionStatus)[keyof typeof PredictPositionStatus];

/** Shares that an account holds. Money is in dollars. */
export type PredictPositionRecord = {
  id: string;
  providerId: string;
  marketId: string;
  outcomeId: string;
  outcome: string;
  outcomeTokenId: string;
  outcomeIndex: number;
  negRisk: boolean;
  amount: number;
  price: number;
  status: PredictPositionStatus;
  realizedPnl: number;
  percentPnl: number;
  currentValue: number;
  cashPnl: number;
  initialValue: number;
  avgPrice: number;
  endDate: string;
  title: string;
  icon: string;
  size: number;
  claimable: boolean;
  /** Shown before the venue lists it. */
  optimistic?: boolean;
};

export const PredictActivityType = { BUY: 'BUY', SELL: 'SELL', CLAIM: 'CLAIM' } as const;
export type PredictActivityType = (typeof PredictActivityType)[keyof typeof PredictActivityType];

/** `timestamp` is in seconds, `amount` in dollars. */
export type PredictActivityEntry =
  | {
      type: 'buy' | 'sell';
      timestamp: number;
      marketId: string;
      outcomeId: string;
      outcomeTokenId: number;
      amount: number;
      price: number;
      size?: number;
    }
  | { type: 'claimWinnings'; timestamp: number; amount: number };

export type PredictActivityRecord = {
  id: string;
  providerId: string;
  entry: PredictActivityEntry;
  title: string;
  outcome?: string;
  icon: string;
  slug?: string;
  eventSlug?: string;
  netPnlUsd?: number;
  totalNetPnlUsd?: number;
};

/** The unrealised profit of all open positions, in dollars and in percent. */
export type PredictUnrealizedPnL = { user: string; cashUpnl: number; percentUpnl: number };

/** The trading wallet of an owner. */
export type PredictAccountState = { address: Hex; walletType: 'safe' | 'deposit-wallet' };

export const Side = { BUY: 'BUY', SELL: 'SELL' } as const;
export type Side = (typeof Side)[keyof typeof Side];

/** The fees of the wallet and its partner for one amount, in dollars. */
export type FeeBreakdown = {
  nembraFee: number;
  providerFee: number;
  totalFee: number;
  totalFeePercentage: number;
  collector: Hex;
  executors: Hex[];
  permit2Enabled: boolean;
};

export type OrderPreview = {
  marketId: string;
  outcomeId: string;
  outcomeTokenId: string;
  /** In milliseconds. */
  timestamp: number;
  side: Side;
  sharePrice: number;
  /** Dollars for a purchase, shares for a sale. */
  maxAmountSpent: number;
  /** What the user has agreed to spend, if a higher fee has made `maxAmountSpent` smaller. */
  agreedAmount?: number;
  /** Shares for a purchase, dollars for a sale. */
  minAmountReceived: number;
  slippage: number;
  tickSize: number;
  minOrderSize: number;
  negRisk: boolean;
  feeRateBps: string;
  fees?: FeeBreakdown & { marketFee: number };
  orderType?: OrderType;
  rateLimited?: boolean;
  /**
   * When the result is known, in milliseconds. The venue may accept orders for longer, from users who have not noticed.
   */
  endsAt?: number;
};

export const ActiveOrderState = {
  PREVIEW: 'preview',
  PAY_WITH_ANY_TOKEN: 'pay_with_any_token',
  DEPOSITING: 'depositing',
  PLACING_ORDER: 'placing_order',
} as const;
export type ActiveOrderState = (typeof ActiveOrderState)[keyof typeof ActiveOrderState];

export type ActiveBuyOrder = {
  state: ActiveOrderState;
  error?: string;
  /** "payment" when the payment failed and no order was sent. */
  errorStage?: string;
  transactionId?: string;
  paymentTokenAddress?: string;
  paymentTokenSymbol?: string;
  /** What the last order bets on, for screens that the user opens while it is in flight. */
  title?: string;
};

export type SelectedPaymentToken = { address: string; chainId: string; symbol: string };
