/*
 * Rewrites the ids of tracked events before they leave the collection client. The constructor
 * fixes the user's id, `attach` supplies the client whose stored id is replaced too, and `execute`
 * changes each event in place.
 */
import type { CollectedEvent, CollectionClient, EnrichmentPlugin } from '@nembra/analytics-controller';
import { ANALYTICS_ANONYMOUS_ID } from './anonymousId';

/** Removes the device's own id from tracked events, and the user's id from those marked `anonymous`. */
export class KestlyticsPrivacySegmentPlugin implements EnrichmentPlugin {
  readonly type = 'enrichment';
  readonly #userId: string;
  #client: Pick<CollectionClient, 'userInfo'> | undefined;

  constructor(userId: string) {
    // A blank id falls back to the anonymous one.
    this.#userId = userId.trim() || ANALYTICS_ANONYMOUS_ID;
  }

  attach(client: Pick<CollectionClient, 'userInfo'>): void {
    this.#client = client;
  }

  async execute(event: CollectedEvent): Promise<CollectedEvent> {
    if (event.type !== 'track') return event;
    if (event.userId === undefined) event.userId = this.#userId;
    if (event.anonymousId !== ANALYTICS_ANONYMOUS_ID) {
      // Also replaces the id in the client's own state, keeping its other user fields. Without an
      // attached client, only the event is changed.
      await this.#client?.userInfo.set({ ...this.#client.userInfo.get(), anonymousId: ANALYTICS_ANONYMOUS_ID });
      event.anonymousId = ANALYTICS_ANONYMOUS_ID;
    }
    if (event.properties) {
      // The mark itself is always dropped: `{ host, anonymous: true }` goes out as `{ host }`.
      const { anonymous, ...properties } = event.properties;
      if (anonymous) event.userId = ANALYTICS_ANONYMOUS_ID;
      event.properties = properties;
    }
    return event;
  }
}
