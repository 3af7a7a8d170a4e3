import type { AnalyticsTrackingEvent, UserTraits } from './types';

export type Analytics = {
  /** Never throws. An event is delivered only while the user agrees to it. */
  trackEvent(event: AnalyticsTrackingEvent): void;
  isEnabled(): boolean;
  /** Describes the user. */
  identify(traits: UserTraits): void;
  optIn(): Promise<void>;
  optOut(): Promise<void>;
  /** Empty before it is known. */
  getAnalyticsId(): Promise<string>;
};

let isOptedIn = false;

/** The app's analytics. No collector is connected yet: events go nowhere, and the user's choice lasts for the run. */
export const analytics: Analytics = {
  trackEvent() {},
  isEnabled: () => isOptedIn,
  identify() {},
  async optIn() {
    isOptedIn = true;
  },
  async optOut() {
    isOptedIn = false;
  },
  getAnalyticsId: async () => '',
};
