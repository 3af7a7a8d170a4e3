/**
 * Defines the controller's errors, each with a stable `code` next to its message, so callers can
 * tell them apart without reading text. A shared base class stores the code and passes the
 * underlying failure on as the standard `cause`.
 */
export const VantroPermissionsControllerErrorCode = {
  VantroPermissionsFetchError: 'vantro-permissions-fetch-error',
  VantroPermissionsProviderError: 'vantro-permissions-provider-error',
  PermissionDecodingError: 'permission-decoding-error',
  OriginNotAllowedError: 'origin-not-allowed-error',
} as const;
type Code = (typeof VantroPermissionsControllerErrorCode)[keyof typeof VantroPermissionsControllerErrorCode];

/**
 * Not exported, so outside this module errors are recognised by their concrete class, `name` or
 * `code`.
 */
class VantroPermissionsError extends Error {
  constructor(
    message: string,
    readonly code: Code,
    cause?: unknown,
  ) {
    super(message, { cause });
  }
}

export class VantroPermissionsFetchError extends VantroPermissionsError {
  override readonly name = 'VantroPermissionsFetchError';

  constructor({ message, cause }: { message: string; cause: unknown }) {
    super(message, VantroPermissionsControllerErrorCode.VantroPermissionsFetchError, cause);
  }
}

export class VantroPermissionsProviderError extends VantroPermissionsError {
  override readonly name = 'VantroPermissionsProviderError';

  constructor({ method, cause }: { method: string; cause: unknown }) {
    // Renamed while destructuring, because the key has the same name as this class.
    const { VantroPermissionsProviderError: code } = VantroPermissionsControllerErrorCode;
    super(`The permissions provider failed to answer ${method}`, code, cause);
  }
}

export class PermissionDecodingError extends VantroPermissionsError {
  override readonly name = 'PermissionDecodingError';

  /**
   * The message is fixed; the specific reason, such as a failed terms check, is found in `cause`.
   */
  constructor({ cause }: { cause: unknown }) {
    super('Failed to decode permission', VantroPermissionsControllerErrorCode.PermissionDecodingError, cause);
  }
}

export class OriginNotAllowedError extends VantroPermissionsError {
  override readonly name = 'OriginNotAllowedError';

  /**
   * Passes no cause, since the refusal itself is the reason.
   */
  constructor({ origin }: { origin: string }) {
    super(`Origin ${origin} not allowed`, VantroPermissionsControllerErrorCode.OriginNotAllowedError);
  }
}
