import { isObject } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { getProviderToken, storeProviderToken } from '~/core/ProviderTokenVault';
import { AppLogger } from '~/util/logger';

/** Whether the error means that the user is not signed in with the provider. */
export const isHttpUnauthorized = (error: unknown): boolean =>
  isObject(error) && (error.httpStatus === 401 || error.status === 401);

/** Whether the user is signed in with the native provider, possibly since an earlier purchase. */
export async function checkExistingToken(): Promise<boolean> {
  const stored = await getProviderToken();
  if (stored.success) EngineHolder.context.RampsController.transakSetAccessToken(stored.token);
  return stored.success;
}

/**
 * The address to which the last code was sent. Not passed as a route parameter, because those are stored and displayed.
 */
let mailed: { email: string; stateToken: string } | undefined;

export const getMailedAddress = (): string => mailed?.email ?? '';

export async function mailSignInCode(email: string): Promise<void> {
  const { stateToken } = await EngineHolder.context.RampsController.transakSendUserOtp(email);
  mailed = { email, stateToken };
}

/** Signs in with the e-mailed code. */
export async function signInToNativeProvider(code: string): Promise<void> {
  const { email, stateToken } = mailed ?? { email: '', stateToken: '' };
  const token = await EngineHolder.context.RampsController.transakVerifyUserOtp(email, code, stateToken);
  mailed = undefined;
  const kept = await storeProviderToken(token);
  // The purchase can continue, but the next one will ask for a new sign-in.
  if (!kept.success) AppLogger.error(new Error(kept.error), 'The sign-in with the native provider is not kept');
}

export async function signOutOfNativeProvider(): Promise<void> {
  try {
    await EngineHolder.context.RampsController.transakLogout();
  } catch (error) {
    // The token has been deleted from the phone, whatever the provider answers.
    AppLogger.error(error, 'The native provider did not take the sign-out');
  }
}
