/** The reason for the current connection attempt, for error reports. Shared by the whole app. */
let current: unknown = null;

/** Nested calls replace the context, and restore the outer one when they end. */
export async function withPerpsConnectionAttemptContext<Result>(
  context: unknown,
  operation: () => Promise<Result>,
): Promise<Result> {
  const outer = current;
  current = context;
  try {
    return await operation();
  } finally {
    current = outer;
  }
}

export function getPerpsConnectionAttemptContext(): unknown {
  return current;
}
