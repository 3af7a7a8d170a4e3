/** A rule that was broken. Callers tell it by its code from a failure of any other kind. */
export class RuleError extends Error {
  override readonly name = 'RuleError';
  readonly code = 'ERR_ASSERTION';
}

export function assertRule(holds: unknown, message: string): asserts holds {
  if (!holds) throw new RuleError(message);
}
