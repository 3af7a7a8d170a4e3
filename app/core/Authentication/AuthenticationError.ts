import type { AuthData } from './types';

/** A failed operation of the authentication service; `customErrorMessage` says which. */
export class AuthenticationError extends Error {
  override readonly name = 'AuthenticationError';

  constructor(
    message: string,
    readonly customErrorMessage: string,
    readonly authData: AuthData,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}
