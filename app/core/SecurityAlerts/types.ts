import type { TransactionMeta } from '@nembra/transaction-controller';

export type SecurityAlertRequest = {
  /** The verdict on anything but a transaction is kept under it. */
  id?: string | number;
  jsonrpc?: string;
  method: string;
  params?: unknown;
  origin?: string;
  networkClientId?: string;
};

export type ScreeningOptions = {
  transactionMeta?: Partial<Pick<TransactionMeta, 'id' | 'chainId' | 'networkClientId' | 'txParams'>>;
  /** For a transaction that is not added yet: add it with `securityAlertResponse: { securityAlertId }`. */
  securityAlertId?: string;
};
