import { isYoungerThan } from '@nembra/controller-host';
import type { PredictPlatform } from './types/platform';

const SILENCE_MS = 10 * 60_000;
const MOST_KNOWN = 100;

type Report = PredictPlatform['reportError'];

/** While the venue is down, every poll fails alike; each failure is only reported once in a while. */
export function reportOnceInAWhile(report: Report): Report {
  const reportedAt = new Map<string, number>();
  return (error, details) => {
    const failure = `${details.context.name} ${error.message}`;
    const now = Date.now();
    // The clock may have been set back.
    if (isYoungerThan(SILENCE_MS, reportedAt.get(failure) ?? Number.NEGATIVE_INFINITY, now)) return;
    if (reportedAt.size >= MOST_KNOWN) reportedAt.clear();
    reportedAt.set(failure, now);
    report(error, details);
  };
}
