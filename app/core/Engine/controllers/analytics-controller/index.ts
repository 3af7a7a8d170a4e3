import {
  AnalyticsController,
  type AnalyticsControllerMessenger,
  type AnalyticsTrackingEvent,
} from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  enrichWithABTests,
  getFeatureFlagThresholdGroupsFromState,
  getRemoteFeatureFlagsFromState,
} from '~/core/ABTests';
import { getPlatformAdapter } from '~/core/Analytics';
import { enrichWithPerpsMode } from '~/core/Perps';
import { readStoredMetricsConsent } from '~/util/analytics';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const analyticsController: MessengerClient<AnalyticsController, AnalyticsControllerMessenger> = {
  getMessenger: getAnalyticsControllerMessenger,
  init: analyticsControllerInit,
};

export function getAnalyticsControllerMessenger(parent: RootMessenger): AnalyticsControllerMessenger {
  return new Messenger({ namespace: 'AnalyticsController', parent });
}

export function analyticsControllerInit({
  controllerMessenger,
  persistedState,
  analyticsId,
  getState,
}: InitRequest<AnalyticsControllerMessenger>) {
  const state = persistedState.AnalyticsController;
  // Screens and clients all end up here, so that every event tells in which tests its user takes part.
  const enrichEvent = (event: AnalyticsTrackingEvent) => {
    const state = getState();
    const enriched = enrichWithABTests(
      event,
      getRemoteFeatureFlagsFromState(state),
      getFeatureFlagThresholdGroupsFromState(state),
    );
    return enrichWithPerpsMode(enriched);
  };
  const controller = new AnalyticsController({
    messenger: controllerMessenger,
    state: { ...state, analyticsId, optedIn: readStoredMetricsConsent() ?? state?.optedIn ?? false },
    platformAdapter: getPlatformAdapter(analyticsId),
    enrichEvent,
  });
  return { controller };
}
