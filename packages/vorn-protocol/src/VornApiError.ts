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

/** The error for an invalid field. It never contains the value, which may be a token. */
export const invalidVornField = (label: string) => new VornApiError(`Invalid VORN ${label}`);
