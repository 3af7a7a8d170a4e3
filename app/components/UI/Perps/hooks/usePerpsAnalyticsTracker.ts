import { eventTracker } from '~/util/analytics';

/** Sends the events of the perps screens: always the same record. */
export const usePerpsAnalyticsTracker = () => eventTracker;
