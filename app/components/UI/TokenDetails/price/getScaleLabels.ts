import type { ScaleLabel } from '@nembra/design-system';
import { DAY, HOUR } from '~/constants/time';
import { getIntlDateTimeFormatter } from '~/util/intl';

type Scale = {
  longestMs: number;
  format: Intl.DateTimeFormatOptions;
  /**
   * The round time `count` steps after the last one at or before `start`. Uses the calendar, because days differ in
   * length.
   */
  step(start: Date, count: number): Date;
};

const byDays = (days: number) => (start: Date, count: number) =>
  new Date(start.getFullYear(), start.getMonth(), start.getDate() + 1 + (count - 1) * days);
const byMonths = (months: number) => (start: Date, count: number) =>
  new Date(start.getFullYear(), (Math.floor(start.getMonth() / months) + count) * months);
const byMinutes = (minutes: number) => (start: Date, count: number) => {
  const passed = start.getHours() * 60 + start.getMinutes();
  const next = (Math.floor(passed / minutes) + count) * minutes;
  return new Date(start.getFullYear(), start.getMonth(), start.getDate(), 0, next);
};

const CLOCK = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const;

const SCALES: Scale[] = [
  { longestMs: 1.8 * HOUR, format: CLOCK, step: byMinutes(20) },
  { longestMs: 4 * HOUR, format: CLOCK, step: byMinutes(60) },
  { longestMs: 10 * HOUR, format: CLOCK, step: byMinutes(120) },
  { longestMs: 2 * DAY, format: CLOCK, step: byMinutes(360) },
  { longestMs: 8 * DAY, format: { weekday: 'short' }, step: byDays(1) },
  { longestMs: 45 * DAY, format: { month: 'short', day: 'numeric' }, step: byDays(7) },
  { longestMs: 200 * DAY, format: { month: 'short' }, step: byMonths(1) },
  { longestMs: 730 * DAY, format: { month: 'short' }, step: byMonths(3) },
  { longestMs: 2900 * DAY, format: { year: 'numeric' }, step: byMonths(12) },
  { longestMs: Number.POSITIVE_INFINITY, format: { year: 'numeric' }, step: byMonths(48) },
];
const MOST_LABELS = 8;
/** A label closer to an end than this fraction of the width would not fit centred under its tick. */
const MARGIN = 0.05;

/** Labels for the round times between two moments, with their positions. */
export function getScaleLabels({ fromMs, toMs }: { fromMs: number; toMs: number }, language: string): ScaleLabel[] {
  const spanMs = toMs - fromMs;
  const { format, step } = SCALES.find(({ longestMs }) => spanMs <= longestMs)!;
  const formatter = getIntlDateTimeFormatter(language, format);
  return Array.from({ length: MOST_LABELS }, (_, index) => step(new Date(fromMs), index + 1))
    .map((time) => ({ time, at: (time.getTime() - fromMs) / spanMs }))
    .filter(({ at }) => at >= MARGIN && at <= 1 - MARGIN)
    .map(({ time, at }) => ({ at, text: formatter.format(time) }));
}
