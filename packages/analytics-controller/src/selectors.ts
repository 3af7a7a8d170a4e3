import type { AnalyticsControllerState } from './types';

export const analyticsControllerSelectors = {
  selectAnalyticsId: ({ analyticsId }: AnalyticsControllerState): string => analyticsId,
  selectOptedIn: ({ optedIn }: AnalyticsControllerState): boolean => optedIn,
  /** Events are sent: the user has agreed, and there is an id under which to send them. */
  selectEnabled: ({ analyticsId, optedIn }: AnalyticsControllerState): boolean =>
    optedIn === true && analyticsId !== '',
};
