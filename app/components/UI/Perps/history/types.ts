import type { PerpsOrderKind } from '@nembra/activity-formatting';

export const PerpsTransactionType = {
  Trade: 'trade',
  Order: 'order',
  Funding: 'funding',
  Deposit: 'deposit',
  Withdrawal: 'withdrawal',
} as const;
export type PerpsTransactionType = (typeof PerpsTransactionType)[keyof typeof PerpsTransactionType];

/** What an order's row says of it. */
export const PerpsOrderTransactionStatus = {
  Filled: 'Filled',
  Canceled: 'Canceled',
  Rejected: 'Rejected',
  Triggered: 'Triggered',
  Queued: 'Queued',
  Open: '',
} as const;
export type PerpsOrderTransactionStatus =
  (typeof PerpsOrderTransactionStatus)[keyof typeof PerpsOrderTransactionStatus];

export const PerpsOrderTransactionStatusType = { Filled: 'filled', Canceled: 'canceled', Pending: 'pending' } as const;
export type PerpsOrderTransactionStatusType =
  (typeof PerpsOrderTransactionStatusType)[keyof typeof PerpsOrderTransactionStatusType];

/** What has made a trade happen. */
export const FillType = {
  Standard: 'standard',
  Liquidation: 'liquidation',
  TakeProfit: 'take_profit',
  StopLoss: 'stop_loss',
  AutoDeleveraging: 'auto_deleveraging',
} as const;
export type FillType = (typeof FillType)[keyof typeof FillType];

/** One row of the history. It has the record of its own kind, and no other. */
export type PerpsTransaction = {
  id: string;
  type: PerpsTransactionType;
  category: string;
  title: string;
  subtitle: string;
  timestamp: number;
  asset: string;
  /** Of a trade and an order. */
  kind?: PerpsOrderKind;
  fill?: {
    /** What the trade has brought or cost, "+$12.30". */
    amount: string;
    isPositive: boolean;
    fillType: FillType;
    size: string;
    /** The average, where one order was filled in steps. */
    price: string;
    fee: string;
    /** Before fees. Nothing for what only opens. */
    pnl?: string;
  };
  order?: {
    text: PerpsOrderTransactionStatus | (string & {});
    statusType: PerpsOrderTransactionStatusType;
    size: string;
    filled: string;
    price?: string;
    label: string;
  };
  fundingAmount?: { isPositive: boolean; fee: string; feeNumber: number; rate: string };
  depositWithdrawal?: {
    amount: string;
    amountNumber: number;
    isPositive: boolean;
    asset: string;
    txHash: string;
    status: string;
    type: 'deposit' | 'withdrawal';
  };
};
