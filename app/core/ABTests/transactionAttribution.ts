import { type ActiveABTestAssignment, mergeActiveAbTestAssignmentLists } from './assignments';

/** The tests of the submissions that are in progress. */
const pending = new Set<readonly ActiveABTestAssignment[]>();

/** Attaches these tests to every transaction that is added while `run` works. */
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

/** Returns the tests for the transaction that is being added. */
export const takeTransactionAbTestAttributionForTransaction = () => mergeActiveAbTestAssignmentLists(...pending);
