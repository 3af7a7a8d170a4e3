import { PERPS_ERROR_CODES, type PerpsErrorCode } from '../constants/errorCodes';

/** Converts any thrown value to an error. `context` names the operation when the value is empty. */
export function ensureError(value: unknown, context?: string): Error {
  if (value instanceof Error) return value;
  if (value === undefined || value === null) {
    return new Error(`Unknown error (no details provided)${context ? ` [${context}]` : ''}`);
  }
  if (typeof value === 'string') return new Error(value);
  if (typeof value === 'object' && 'message' in value) return new Error(String(value.message));
  return new Error('Unknown error');
}

export function isAbortError(value: unknown): boolean {
  return (
    value instanceof Error &&
    (value.name === 'AbortError' || /signal is aborted|The operation was aborted/.test(value.message))
  );
}

/** Whether a locked keyring caused the error, at any depth of its causes. */
export function isKeyringLockedError(value: unknown): boolean {
  const seen = new Set<unknown>();
  for (let error = value; error instanceof Error && !seen.has(error); error = error.cause) {
    if (error.message === PERPS_ERROR_CODES.KEYRING_LOCKED) return true;
    seen.add(error);
  }
  return false;
}

export function isHyperLiquidUserNotFoundError(value: unknown): boolean {
  const message = ensureError(value).message.toLowerCase();
  return message.includes('user or api wallet') && message.includes('does not exist');
}

export function isHyperLiquidMultiSigRequiredError(value: unknown): boolean {
  return /multi-?sig required/i.test(ensureError(value).message);
}

/** An error whose message is the code, which screens translate. */
export function perpsError(code: PerpsErrorCode): Error {
  return new Error(code);
}

/** The failed result of a trading operation. */
export function createErrorResult<Base extends { success: false }>(
  error: unknown,
  base: Base,
): Base & { error: string } {
  return { ...base, error: ensureError(error).message };
}
