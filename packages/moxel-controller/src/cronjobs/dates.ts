import { assert, type CronjobSpecification } from '@nembra/moxel-utils';
import { Cron } from 'croner';
import { DateTime, Duration } from 'luxon';

/** The minimum interval of a recurring job, since a shorter one would block everything else. */
const LEAST_INTERVAL_MS = 1_000;

export function isISO8601Duration(text: string): boolean {
  return /^P/.test(text) && Duration.fromISO(text).isValid;
}

/** Returns the same time without fractions of a second, in its own offset. */
export function toCensoredISO8601String(date: string): string {
  return readDate(date).startOf('second').toISO({ suppressMilliseconds: true })!;
}

/** The time of a one-time event: its date, or now plus its duration. */
export function getExecutionDate(schedule: string): string {
  return isISO8601Duration(schedule) ? addToNow(Duration.fromISO(schedule)) : readDate(schedule).toISO()!;
}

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

/** Throws when the date is out of range: an event without a date would prevent the timers of all others. */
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
