/*
 * Merges the version into the event's context in place, keeping the other context and app fields.
 */
import type { CollectedEvent, EnrichmentPlugin } from '@nembra/analytics-controller';
import { getAnalyticsAppVersion } from '~/util/metrics';

/** Writes the app's version into every event. */
export class AppVersionSegmentPlugin implements EnrichmentPlugin {
  readonly type = 'enrichment';

  async execute(event: CollectedEvent): Promise<CollectedEvent> {
    const app = event.context?.app;
    // A missing or non-object `app` counts as empty, since the context may hold any shape.
    const ownFields = typeof app === 'object' && app !== null ? app : {};
    // `version` comes last, so it replaces one already there.
    event.context = { ...event.context, app: { ...ownFields, version: getAnalyticsAppVersion() } };
    return event;
  }
}
