import { expect, it } from 'vitest';
import { fastStorage } from '~/platform/fast-storage';
import { markVornAnnouncementVersionSeen, readSeenVornAnnouncementVersions } from './announcements';
import { formatVornDisplayDate, formatVornDisplayDateTime, getVornSettlementDisplayTime } from './display-time';

const KEY = 'vorn:announcements:seen-once:v1';

it('stores the newest seen versions, also when many are marked at once', async () => {
  fastStorage.set(KEY, JSON.stringify(['a', '', 7, 'b']));
  await Promise.all(['c', 'a'].map(markVornAnnouncementVersionSeen));
  expect([...(await readSeenVornAnnouncementVersions())]).toEqual(['b', 'c', 'a']);
  await Promise.all(Array.from({ length: 198 }, (_, index) => markVornAnnouncementVersionSeen(`v${index}`)));
  const seen = await readSeenVornAnnouncementVersions();
  expect([seen.size, seen.has('b'), seen.has('c')]).toEqual([200, false, true]);
  fastStorage.set(KEY, '{');
  expect((await readSeenVornAnnouncementVersions()).size).toBe(0);
});

it.each([
  ['2025-03-10T04:30:00Z', '2025-03-10 00:30'],
  ['2025-01-10T04:30:00Z', '2025-01-09 23:30'],
  ['soon', '--'],
])('%s is %s in New York', (time, text) => expect(formatVornDisplayDateTime(time)).toBe(text));

it.each([
  ['2025-01-20T09:00:00Z', '09:00'],
  ['2025-07-20T09:00:00Z', '10:00'],
  ['2025-03-08T13:59:00Z', '09:00'],
  ['2025-03-08T14:00:00Z', '10:00'],
  ['soon', '--'],
])('after %s the next settlement is at %s', (now, text) => {
  expect(getVornSettlementDisplayTime(new Date(now))).toBe(text);
  expect(formatVornDisplayDate(new Date(Number.NaN))).toBe('--');
});
