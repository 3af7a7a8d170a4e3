/** Why the connection is being made, for whatever reports a failure of it. One for the whole app. */
let current: unknown = null;

/** The innermost context counts; the one around it comes back when the operation ends. */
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
