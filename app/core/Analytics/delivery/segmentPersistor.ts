import type { Persistor } from '@nembra/analytics-controller';
import { AppLogger } from '~/util/logger';
import { KeyValueStorage } from '~/util/storage';

const ABSENT = 'undefined';
const toStorageKey = (key: string) => `segment_${key}`;

/** Stores the state of the collection client. A damaged value reads as absent, so that the client starts over. */
export const segmentPersistor: Persistor = {
  async get<Value>(key: string): Promise<Value | undefined> {
    try {
      const text = await KeyValueStorage.getItem(toStorageKey(key));
      if (!text || text === ABSENT) return undefined;
      const value = JSON.parse(text);
      return key.endsWith('-pendingEvents') ? (toEventList(value) as Value) : value;
    } catch (error) {
      AppLogger.error(error, `[Segment Storage] Failed to get key: ${key}`);
      return undefined;
    }
  },

  async set(key, value) {
    try {
      await KeyValueStorage.setItem(toStorageKey(key), value === undefined ? ABSENT : JSON.stringify(value));
    } catch (error) {
      AppLogger.error(error, `[Segment Storage] Failed to set key: ${key}`);
    }
  },
};

// Older versions stored the queue as a record around the list.
function toEventList(value: unknown): unknown[] {
  const events = typeof value === 'object' && value !== null && 'events' in value ? value.events : value;
  return Array.isArray(events) ? events : [];
}
