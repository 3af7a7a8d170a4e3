/*
 * Builds the analytics controller with the user's identifier, consent and platform adapter, and
 * gives it a function that enriches events. Each event goes first through the A/B test step and
 * then through the perps step, both working on what the step before returned.
 */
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
  // All events of screens and clients pass through here, so that each one names the user's A/B tests.
  const enrichEvent = (event: AnalyticsTrackingEvent) => {
    // Read anew for each event, so flags that change after startup count. This state is the app's
    // and hides the persisted controller state of the same name outside.
    const state = getState();
    const enriched = enrichWithABTests(
      event,
      getRemoteFeatureFlagsFromState(state),
      getFeatureFlagThresholdGroupsFromState(state),
    );
    return enrichWithPerpsMode(enriched);
  };
  // The identifier and consent override persisted values because they follow the spread. Stored
  // consent wins even when it is false, since ?? passes over only null and undefined; with neither
  // source present, the user counts as not opted in.
  const controller = new AnalyticsController({
    messenger: controllerMessenger,
    state: { ...state, analyticsId, optedIn: readStoredMetricsConsent() ?? state?.optedIn ?? false },
    platformAdapter: getPlatformAdapter(analyticsId),
    enrichEvent,
  });
  return { controller };
}
