import { assert, type CronjobSpecification } from '@nembra/moxel-utils';
import { Cron } from 'croner';
import { DateTime, Duration } from 'luxon';

/** A recurring job that came more often would leave no time for anything else. */
const LEAST_INTERVAL_MS = 1_000;

export function isISO8601Duration(text: string): boolean {
  return /^P/.test(text) && Duration.fromISO(text).isValid;
}

/** The same moment without fractions of a second, with its own offset. */
export function toCensoredISO8601String(date: string): string {
  return readDate(date).startOf('second').toISO({ suppressMilliseconds: true })!;
}

/** When an event of a Moxel's own comes: at its date, or when its duration has passed. */
export function getExecutionDate(schedule: string): string {
  return isISO8601Duration(schedule) ? addToNow(Duration.fromISO(schedule)) : readDate(schedule).toISO()!;
}

/** The next time of a job that recurs. */
export function getNextDate(schedule: string): string {
  if (!isISO8601Duration(schedule)) {
    const next = new Cron(schedule, { paused: true }).nextRun();
    assert(next, `The schedule "${schedule}" never comes.`);
    return DateTime.fromJSDate(next).toISO()!;
  }
  const duration = Duration.fromISO(schedule);
  assert(duration.toMillis() >= LEAST_INTERVAL_MS, `The schedule "${schedule}" is shorter than a second.`);
  return addToNow(duration);
}

export function readSchedule(job: CronjobSpecification): string {
  return job.expression ?? job.duration;
}

export const getWaitMs = (date: string): number => readDate(date).toMillis() - Date.now();
export const getNow = (): string => DateTime.utc().toISO();

/** Fails for a time beyond all calendars: an event without a date would stop all others from getting their timers. */
function addToNow(duration: Duration): string {
  const date = DateTime.utc().plus(duration);
  assert(date.isValid, 'The duration is too long.');
  return date.toISO();
}

function readDate(text: string): DateTime {
  const date = DateTime.fromISO(text, { setZone: true });
  assert(date.isValid, 'Not a valid ISO 8601 date');
  return date;
}
