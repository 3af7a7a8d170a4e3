import { Mutex } from '@nembra/controller-host';
import { toErrorMessage } from '@nembra/primitives';
import type { TransakAccessToken } from '@nembra/ramps-controller';
import { secureStorage } from '~/platform/secure-storage';

const STORAGE_KEY = 'com.nembra.TRANSAK_ACCESS_TOKEN';

type Stored = { token: TransakAccessToken; expiresAt: number };
export type ProviderTokenResult = { success: true; token?: TransakAccessToken } | { success: false; error: string };

// A reset during a write must win, so the changes run one after the other.
const turns = new Mutex();

/** Stores the token that keeps the user signed in with the native provider, until it expires. */
export async function storeProviderToken(token: TransakAccessToken): Promise<ProviderTokenResult> {
  try {
    const stored: Stored = { token, expiresAt: Date.now() + token.ttl * 1000 };
    await turns.run(() => secureStorage.write(STORAGE_KEY, JSON.stringify(stored)));
    return { success: true };
  } catch (error) {
    return { success: false, error: toErrorMessage(error) || 'Failed to store Provider token' };
  }
}

export async function getProviderToken(): Promise<
  { success: true; token: TransakAccessToken } | { success: false; error: string }
> {
  try {
    const text = await turns.run(() => secureStorage.read(STORAGE_KEY));
    if (!text) return { success: false, error: 'No token found' };
    const { token, expiresAt } = JSON.parse(text) as Stored;
    if (Date.now() <= expiresAt) return { success: true, token };
    await resetProviderToken();
    return { success: false, error: 'Token has expired' };
  } catch (error) {
    // A parser's error quotes the text, which holds the token.
    const isParserError = error instanceof SyntaxError;
    return { success: false, error: isParserError ? 'The stored token cannot be read' : toErrorMessage(error) };
  }
}

/** Deletes the token, so that the user is not signed in again. */
export function resetProviderToken(): Promise<void> {
  return turns.run(() => secureStorage.remove(STORAGE_KEY));
}
