import type { PerpsActivityKind } from '@nembra/activity-formatting';

export const PerpsTransactionType = {
  Trade: 'trade',
  Order: 'order',
  Funding: 'funding',
  Deposit: 'deposit',
  Withdrawal: 'withdrawal',
} as const;
export type PerpsTransactionType = (typeof PerpsTransactionType)[keyof typeof PerpsTransactionType];

/** An order's status. Its row shows the translation. */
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

/** What caused a trade. */
export const FillType = {
  Standard: 'standard',
  Liquidation: 'liquidation',
  TakeProfit: 'take_profit',
  StopLoss: 'stop_loss',
  AutoDeleveraging: 'auto_deleveraging',
} as const;
export type FillType = (typeof FillType)[keyof typeof FillType];

/** One row of the history. Only the record for its type is set. */
export type PerpsTransaction = {
  id: string;
  type: PerpsTransactionType;
  category: string;
  title: string;
  subtitle: string;
  timestamp: number;
  asset: string;
  /** Set for trades and orders. */
  kind?: PerpsActivityKind;
  fill?: {
    /** The trade's result after fees, such as "+$12.30". */
    amount: string;
    isPositive: boolean;
    fillType: FillType;
    size: string;
    /** The average price if the order had several fills. */
    price: string;
    fee: string;
    /** Before fees. Absent for a trade that only opens a position. */
    pnl?: string;
  };
  order?: {
    text: PerpsOrderTransactionStatus | (string & {});
    statusType: PerpsOrderTransactionStatusType;
    size: string;
    filled: string;
    /** The limit price. */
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
