import { withTimeLimit } from '@nembra/controller-host';

const LONGEST_WAIT_MS = 2_000;

/**
 * For a client that can do without a token: gives none when the sign-in fails or takes long, and never fails itself.
 *
 *     const token = await getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken'));
 */
export function getOptionalBearerToken(getBearerToken: () => Promise<string>): Promise<string | undefined> {
  const token = (async () => (await getBearerToken()) || undefined)();
  return withTimeLimit(
    token.catch(() => undefined),
    LONGEST_WAIT_MS,
    () => undefined,
  );
}
