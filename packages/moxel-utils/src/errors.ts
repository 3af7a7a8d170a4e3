/** A failed check. Callers recognise it by its code. */
export class AssertionError extends Error {
  override readonly name = 'AssertionError';
  readonly code = 'ERR_ASSERTION';
}

/** The request did not reach the Moxel, so it had no effect. */
export class MoxelNotAskedError extends Error {
  override readonly name = 'MoxelNotAskedError';
}

export function assert(holds: unknown, message = 'Assertion failed.'): asserts holds {
  if (!holds) throw new AssertionError(message);
}
