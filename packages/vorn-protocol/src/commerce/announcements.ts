/*
 * Reads announcements from an unvalidated answer. Each entry is parsed on its own, so one that
 * throws is dropped while its neighbours stay, and the remaining ones are sorted by date. An
 * answer that requireVornList refuses still throws, because that call is outside the try.
 */
import { cleanLabel, withoutUndefined } from '@nembra/primitives';
import { fieldsOf, requireVornDateTime, requireVornLabel, requireVornList, requireVornString } from '../fields';
import type { VornAnnouncement } from './types';

const MOST_ANNOUNCEMENTS = 50;
const LONGEST_LINE = 1000;
const MOST_LINES = 60;

/** Newest first. An invalid announcement is skipped. */
export function parseVornAnnouncements(answer: unknown): VornAnnouncement[] {
  // The list is cut before parsing, so invalid entries also count towards the 50.
  const list = requireVornList(answer, 'announcements').slice(0, MOST_ANNOUNCEMENTS);
  const readable = list.flatMap((entry, index) => {
    try {
      return [parseAnnouncement(entry, index)];
    } catch {
      return [];
    }
  });
  // Comparing instants rather than text keeps the order right when one time has milliseconds and
  // another has none.
  return readable.sort((left, right) => Date.parse(right.publishedAt) - Date.parse(left.publishedAt));
}

function parseAnnouncement(entry: unknown, index: number): VornAnnouncement {
  const { required, optional } = fieldsOf(entry, `announcement ${index}`);
  return withoutUndefined({
    version: required('version', requireVornString),
    title: required('title', requireVornLabel),
    body: cleanLines(required('body', requireVornString)),
    publishedAt: required('publishedAt', requireVornDateTime),
    actionType: optional('actionType', requireVornString),
    actionLabel: optional('actionLabel', requireVornLabel),
    actionUrl: optional('actionUrl', requireVornString),
  });
}

function cleanLines(text: string): string {
  // The text is cut to 60,000 characters before the split, which bounds the work for a huge body.
  const lines = text
    .slice(0, LONGEST_LINE * MOST_LINES)
    .split('\n')
    .slice(0, MOST_LINES);
  return lines
    .map((line) => cleanLabel(line, LONGEST_LINE))
    .join('\n')
    .trim();
}
