/** The origin does not have the permission. This is normal for a site that never connected. */
export class PermissionDoesNotExistError extends Error {
  override readonly name = 'PermissionDoesNotExistError';

  constructor(
    readonly origin: string,
    readonly target: string,
  ) {
    super(`Subject "${origin}" has no permission for "${target}".`);
  }
}

export class CaveatDoesNotExistError extends Error {
  override readonly name = 'CaveatDoesNotExistError';

  constructor(origin: string, target: string, caveatType: string) {
    super(`Permission for "${target}" of subject "${origin}" has no caveat of type "${caveatType}".`);
  }
}
