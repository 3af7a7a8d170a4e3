import { crypto } from '~/platform/crypto';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

const UUID_V4 = /^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i;

/** The id of this install: the stored one, else the one in the controller's persisted state, else a new one. */
export async function getAnalyticsId(persistedId?: unknown): Promise<string> {
  try {
    const storedId = await KeyValueStorage.getItem(StorageKeyNames.ANALYTICS_ID);
    if (storedId) return storedId;
  } catch (error) {
    AppLogger.error(error, 'The analytics id could not be read');
  }
  const isRecovered = typeof persistedId === 'string' && UUID_V4.test(persistedId);
  if (isRecovered) {
    AppLogger.log(
      'getAnalyticsId: ANALYTICS_ID missing from storage, recovered identity from persisted AnalyticsController state',
    );
  }
  const analyticsId = isRecovered ? persistedId : crypto.randomUuid();
  try {
    await KeyValueStorage.setItem(StorageKeyNames.ANALYTICS_ID, analyticsId);
  } catch (error) {
    // A full disk must not stop the wallet from starting.
    AppLogger.error(error, 'The analytics id could not be stored');
  }
  return analyticsId;
}
