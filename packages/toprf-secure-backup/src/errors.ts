/**
 * - token-expired: the session has ended; sign in again
 * - wrong-password: the key network has another password
 * - too-many-attempts: the nodes refuse attempts for `waitSeconds`
 * - chain-too-long: the password was changed too often since
 * - outdated: another device has changed the password meanwhile
 * - unreachable: too few nodes answer, or the store does not
 */
export type ToprfErrorCode =
  'token-expired' | 'wrong-password' | 'too-many-attempts' | 'chain-too-long' | 'outdated' | 'unreachable' | 'refused';

export class ToprfError extends Error {
  override readonly name = 'ToprfError';
  readonly waitSeconds: number | undefined;

  constructor(
    message: string,
    readonly code: ToprfErrorCode,
    { waitSeconds, cause }: { waitSeconds?: number; cause?: unknown } = {},
  ) {
    super(message, { cause });
    this.waitSeconds = waitSeconds;
  }
}

export function isToprfError(error: unknown, code: ToprfErrorCode): error is ToprfError {
  return error instanceof ToprfError && error.code === code;
}
