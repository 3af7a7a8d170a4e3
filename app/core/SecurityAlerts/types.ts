import type { TransactionMeta } from '@nembra/transaction-controller';

export type SecurityAlertRequest = {
  /** The page's choice, which it may make twice: nothing is kept under it. */
  id?: string | number;
  jsonrpc?: string;
  method: string;
  params?: unknown;
  origin?: string;
  networkClientId?: string;
};

export type ScreenedTransaction = Partial<Pick<TransactionMeta, 'id' | 'chainId' | 'networkClientId' | 'txParams'>>;

/** A verdict is kept under a key of the wallet's own: the id of its transaction, or one made for this screening. */
export type ScreeningOptions =
  | { transactionMeta: ScreenedTransaction & { id: string }; securityAlertId?: string }
  | { transactionMeta?: ScreenedTransaction; securityAlertId: string };
