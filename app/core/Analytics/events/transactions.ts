export const transactionsEvents = {
  TRANSACTION_ADDED: 'Transaction Added',
  TRANSACTION_APPROVED: 'Transaction Approved',
  TRANSACTION_FINALIZED: 'Transaction Finalized',
  TRANSACTION_REJECTED: 'Transaction Rejected',
  TRANSACTION_SUBMITTED: 'Transaction Submitted',
} as const;
