import type { KestlyticsEvents } from '~/core/Analytics';
import { eventTracker } from '~/util/analytics';
import { AppLogger } from '~/util/logger';

type Event = (typeof KestlyticsEvents)[keyof typeof KestlyticsEvents];

/** Tracks an event about an account that a Moxel manages. Never fails. */
export function trackMoxelAccountEvent(event: Event, moxelId: string, moxelName: string): void {
  try {
    const properties = { account_type: 'Moxel', moxel_id: moxelId, moxel_name: moxelName };
    eventTracker.track(event, properties);
  } catch (error) {
    AppLogger.error(error, `Error tracking moxel account event: ${JSON.stringify(event)}`);
  }
}
