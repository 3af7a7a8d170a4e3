import { ReduxService } from '~/core/redux/ReduxService';
import { Performance } from '~/util/errorReports/appLaunch';
import type { PerformanceEvent } from '~/util/errorReports/types';
import { getTraceTags } from './getTraceTags';
import { TraceName } from './names';

/** Returns a performance event, or null to drop it. */
export function excludeEvents(event: PerformanceEvent | null | undefined): PerformanceEvent | null {
  if (!event) return null;
  if (event.transaction === TraceName.UIStartup) {
    event.tags = getTraceTags(ReduxService.hasStore ? ReduxService.store.getState() : {});
    // Count from the launch of the process: the script starts later.
    if (process.env.EXPO_OS === 'android') event.start_timestamp = Performance.appLaunchTime / 1000;
  }
  if (event.contexts?.trace?.data?.['trace.timed_out'] === true) return null;
  return event.transaction === 'Route Change' ? null : event;
}
