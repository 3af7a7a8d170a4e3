/*
 * Stores whether the user has already met the question about usage data, as a flag that is set,
 * removed or read synchronously.
 */
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const KEY = StorageKeyNames.OPTIN_KEST_LYTICS_UI_SEEN;

/**
 * A missing flag counts as not seen.
 */
export const hasSeenMetricsOptIn = () => KeyValueStorage.getItemSync(KEY) === StorageKeyNames.TRUE;

export function markMetricsOptInUISeen(): Promise<boolean> {
  return succeeds(KeyValueStorage.setItem(KEY, StorageKeyNames.TRUE), 'Failed to mark metrics opt-in UI as seen');
}

export function resetMetricsOptInUISeen(): Promise<boolean> {
  return succeeds(KeyValueStorage.removeItem(KEY), 'Failed to reset metrics opt-in UI seen flag');
}

/**
 * Turns a rejection into a logged false, so callers can await without catching.
 */
async function succeeds(change: Promise<void>, failure: string): Promise<boolean> {
  try {
    await change;
    return true;
  } catch (error) {
    AppLogger.error(error, failure);
    return false;
  }
}
