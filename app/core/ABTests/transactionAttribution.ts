import { type ActiveABTestAssignment, mergeActiveAbTestAssignmentLists } from './assignments';

/** By transaction. It lives only until the transaction is reported. */
const attributions = new Map<string, ActiveABTestAssignment[]>();
/** Of the submissions that are under way. */
const pending = new Set<readonly ActiveABTestAssignment[]>();

/** Notes which tests a transaction came from, for the event that tells of it. */
export function noteTransactionAbTestAttribution(transactionId: string, tests: ActiveABTestAssignment[]): void {
  attributions.set(transactionId, tests);
}

/** The transactions that are added while `run` works carry these tests. */
export async function withPendingTransactionActiveAbTests<Result>(
  activeAbTests: readonly ActiveABTestAssignment[] | undefined,
  run: () => Promise<Result>,
): Promise<Result> {
  const tests = [...(activeAbTests ?? [])];
  pending.add(tests);
  try {
    return await run();
  } finally {
    pending.delete(tests);
  }
}

/** Gives them once. */
export function takeTransactionAbTestAttributionForTransaction(
  transactionId: string,
): ActiveABTestAssignment[] | undefined {
  const tests = attributions.get(transactionId);
  attributions.delete(transactionId);
  return mergeActiveAbTestAssignmentLists(tests, ...pending);
}
