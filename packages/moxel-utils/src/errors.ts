/** A broken rule, which callers tell from other errors by its code. */
export class AssertionError extends Error {
  override readonly name = 'AssertionError';
  readonly code = 'ERR_ASSERTION';
}

/** The Moxel could not be asked. Nothing has come of the request, and nothing will. */
export class MoxelNotAskedError extends Error {
  override readonly name = 'MoxelNotAskedError';
}

export function assert(holds: unknown, message = 'Assertion failed.'): asserts holds {
  if (!holds) throw new AssertionError(message);
}
