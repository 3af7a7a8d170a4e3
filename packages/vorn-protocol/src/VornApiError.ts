/** The error of every VORN request and parser. */
export class VornApiError extends Error {
  override readonly name = 'VornApiError';

  constructor(
    message: string,
    readonly errorCode?: string,
    readonly status?: number,
  ) {
    super(message);
  }
}

/** Whether the back end asks the wallet to sign in again. */
export const isRejectedSession = (error: unknown): boolean => error instanceof VornApiError && error.status === 401;

/** The error for an invalid field. It never contains the value, which may be a token. */
export const invalidVornField = (label: string) => new VornApiError(`Invalid VORN ${label}`);
