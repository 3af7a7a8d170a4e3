/** A rule does not hold. Its code tells it from every other failure. */
export class AssertionError extends Error {
  override readonly name = 'AssertionError';
  readonly code = 'ERR_ASSERTION';
}

export function assert(condition: unknown, message = 'Assertion failed.'): asserts condition {
  if (!condition) throw new AssertionError(message);
}
