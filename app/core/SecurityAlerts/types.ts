import type { TransactionMeta } from '@nembra/transaction-controller';

export type SecurityAlertRequest = {
  /** The page chooses this id and may use it twice, so nothing may be stored under it. */
  id?: string | number;
  jsonrpc?: string;
  method: string;
  params?: unknown;
  origin?: string;
  networkClientId?: string;
};

export type ScreenedTransaction = Partial<Pick<TransactionMeta, 'id' | 'chainId' | 'networkClientId' | 'txParams'>>;

/**
 * A verdict is stored under a key of the wallet's own: the id of its transaction, or one that was created for this
 * check.
 */
export type ScreeningOptions =
  | { transactionMeta: ScreenedTransaction & { id: string }; securityAlertId?: string }
  | { transactionMeta?: ScreenedTransaction; securityAlertId: string };
