import { eventTracker } from '~/util/analytics';

/** Sends the analytics events of the perps screens. Always the same object. */
export const usePerpsAnalyticsTracker = () => eventTracker;
