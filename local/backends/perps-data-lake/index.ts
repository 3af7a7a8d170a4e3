/*
 * Keeps the reports in memory, in order of arrival, and lets a command read them back. A report is
 * stored only after its sender is identified and its body has passed the schema.
 */
import { type PerpsOrderReport, PerpsOrderReportSchema } from '@nembra/perps-controller';
import * as v from 'valibot';
import { requireProfile } from '../authentication';
import { type Backend, command } from '../backend';
import { readInput } from '../readInput';
import { endpoints } from '../route';

/** Collects reports of the perps positions that a profile opens and closes: POST /api/v1/orders. */
export function createPerpsDataLake() {
  const reports: (PerpsOrderReport & { profile: string })[] = [];
  return {
    scenarios: {
      normal: endpoints({
        'POST /api/v1/orders': async (request) => {
          const profile = await requireProfile(request);
          // The profile comes last in the spread, so that a field of that name in the report
          // cannot replace the authenticated one.
          reports.push({ ...readInput(PerpsOrderReportSchema, request.body), profile });
          return { status: 204 };
        },
      }),
    },
    commands: { readReports: command({ input: v.object({}), run: () => reports }) },
  } satisfies Backend;
}
