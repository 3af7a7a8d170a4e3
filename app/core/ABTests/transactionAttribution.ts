import type { ActiveABTestAssignment } from './assignments';

/** By transaction. It lives only until the transaction is reported. */
const attributions = new Map<string, ActiveABTestAssignment[]>();

/** Notes which tests a transaction came from, for the event that tells of it. */
export function noteTransactionAbTestAttribution(transactionId: string, tests: ActiveABTestAssignment[]): void {
  attributions.set(transactionId, tests);
}

/** Gives them once. */
export function takeTransactionAbTestAttributionForTransaction(
  transactionId: string,
): ActiveABTestAssignment[] | undefined {
  const tests = attributions.get(transactionId);
  attributions.delete(transactionId);
  return tests;
}
