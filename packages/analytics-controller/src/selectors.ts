import type { AnalyticsControllerState } from './types';

export const analyticsControllerSelectors = {
  selectAnalyticsId: ({ analyticsId }: AnalyticsControllerState): string => analyticsId,
  selectOptedIn: ({ optedIn }: AnalyticsControllerState): boolean => optedIn,
  /** Whether events are sent: the user has agreed and there is an analytics id. */
  selectEnabled: ({ analyticsId, optedIn }: AnalyticsControllerState): boolean =>
    optedIn === true && analyticsId !== '',
};
