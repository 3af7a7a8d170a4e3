/** Whether a deposit is still a transaction, or only what has come of one. */
export function isTransactionRecord(value: unknown): value is { id: unknown; status: unknown } {
  return typeof value === 'object' && value !== null && 'id' in value && 'status' in value;
}

export function isLastTransactionResult(value: unknown): boolean {
  return !isTransactionRecord(value);
}
