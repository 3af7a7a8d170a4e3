import type { KestlyticsEvents } from '~/core/Analytics';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

type Event = (typeof KestlyticsEvents)[keyof typeof KestlyticsEvents];

/** Counts what becomes of the accounts that Moxels keep. Never fails. */
export function trackMoxelAccountEvent(event: Event, moxelId: string, moxelName: string): void {
  try {
    const properties = { account_type: 'Moxel', moxel_id: moxelId, moxel_name: moxelName };
    analytics.trackEvent(AnalyticsEventBuilder.createEventBuilder(event).addProperties(properties).build());
  } catch (error) {
    AppLogger.error(error, `Error tracking moxel account event: ${JSON.stringify(event)}`);
  }
}
