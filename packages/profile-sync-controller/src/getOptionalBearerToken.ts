import { withTimeLimit } from '@nembra/controller-host';

const LONGEST_WAIT_MS = 2_000;

/** A sign-in that has exceeded the time limit. Further callers do not wait for it, or every request would be slow. */
let overdue: Promise<unknown> | undefined;

/**
 * Returns the bearer token, or undefined if the sign-in fails or takes long. It never throws, so use it for requests
 * that also work without a token.
 *
 *     const token = await getOptionalBearerToken(() => messenger.call('AuthenticationController:getBearerToken'));
 */
export async function getOptionalBearerToken(getBearerToken: () => Promise<string>): Promise<string | undefined> {
  if (overdue) return undefined;
  const token = (async () => (await getBearerToken()) || undefined)().catch(() => undefined);
  return withTimeLimit(token, LONGEST_WAIT_MS, () => {
    overdue = token.finally(() => {
      overdue = undefined;
    });
    return undefined;
  });
}
