/** A broken rule, which callers tell from other errors by its code. */
export class AssertionError extends Error {
  override readonly name = 'AssertionError';
  readonly code = 'ERR_ASSERTION';
}

export function assert(holds: unknown, message = 'Assertion failed.'): asserts holds {
  if (!holds) throw new AssertionError(message);
}
