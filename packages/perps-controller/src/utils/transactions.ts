/** Whether a value is a transaction record, rather than only its result. */
export function isTransactionRecord(value: unknown): value is { id: unknown; status: unknown } {
  return typeof value === 'object' && value !== null && 'id' in value && 'status' in value;
}

export function isLastTransactionResult(value: unknown): boolean {
  return !isTransactionRecord(value);
}
