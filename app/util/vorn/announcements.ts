import { Mutex } from '@nembra/controller-host';
import { tryParseJson } from '@nembra/primitives';
import { parseVornAnnouncements, type VornAnnouncement } from '@nembra/vorn-protocol';
import { KeyValueStorage } from '../storage';
import { fetchVornData } from './api';

const SEEN_KEY = 'vorn:announcements:seen-once:v1';
const MOST_SEEN = 200;

const marks = new Mutex();

/** The programme's announcements, newest first. */
export async function getVornAnnouncements(): Promise<VornAnnouncement[]> {
  return parseVornAnnouncements(await fetchVornData('/api/v1/public/announcements'));
}

/** The versions that the user has seen. Damaged data reads as an empty set, so an announcement may show again. */
export async function readSeenVornAnnouncementVersions(): Promise<Set<string>> {
  const stored = tryParseJson((await KeyValueStorage.getItem(SEEN_KEY)) ?? '');
  const versions = Array.isArray(stored) ? stored : [];
  return new Set(versions.filter((version): version is string => typeof version === 'string' && version !== ''));
}

/** Writes are queued: of two concurrent ones, one would be lost. */
export function markVornAnnouncementVersionSeen(version: string): Promise<void> {
  return marks.run(async () => {
    const seen = await readSeenVornAnnouncementVersions();
    seen.delete(version);
    await KeyValueStorage.setItem(SEEN_KEY, JSON.stringify([...seen, version].slice(-MOST_SEEN)));
  });
}
