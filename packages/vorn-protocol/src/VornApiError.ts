/** The failure of every VORN request and reader. */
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

/** The error of a field that does not qualify. It never holds the value, which may be a token. */
export const invalidVornField = (label: string) => new VornApiError(`Invalid VORN ${label}`);
