import type { TransactionPayData } from '@nembra/transaction-pay-controller';

/** Whether the transaction has no amount yet. */
export function isAmountStale({ tokens = [], isPostQuote, isMaxAmount }: Partial<TransactionPayData>): boolean {
  if (isPostQuote && isMaxAmount) return false;
  return tokens.some(({ skipIfBalance, amountRaw }) => !skipIfBalance && amountRaw === '0');
}
