import { type ActiveABTestAssignment, mergeActiveAbTestAssignmentLists } from './assignments';

/** Of the submissions that are under way. */
const pending = new Set<readonly ActiveABTestAssignment[]>();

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

/** What a transaction carries that is being added just now. */
export const takeTransactionAbTestAttributionForTransaction = () => mergeActiveAbTestAssignmentLists(...pending);
