/*
 * Sets up the controller that submits smart transactions and reports on them. Two messengers are
 * used: the controller's own, which can get a bearer token, and an init messenger, which can send
 * analytics events. Init first registers the token source for the Vigilo API and then builds the
 * controller with its persisted state, its supported chains and its tracking callback. Requests go
 * through fetchWhereAllowed.
 */
import type { AnalyticsControllerActions } from '@nembra/analytics-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import {
  ClientId,
  SmartTransactionsController,
  type SmartTransactionsControllerMessenger,
} from '@nembra/smart-transactions-controller';
import { buildSettings } from '~/platform/build-settings';
import { AnalyticsEventBuilder } from '~/util/analytics';
import { trace } from '~/util/trace';
import { getAllowedSmartTransactionsChainIds, setVigiloApiAuth } from '~/util/transactions';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

/**
 * Keeping analytics on a second messenger means that the controller's own one does not gain the
 * right to track events.
 */
type InitMessenger = Messenger<'SmartTransactionsControllerInit', AnalyticsControllerActions>;

export const smartTransactionsController: MessengerClient<
  SmartTransactionsController,
  SmartTransactionsControllerMessenger,
  InitMessenger
> = {
  getMessenger: getSmartTransactionsControllerMessenger,
  getInitMessenger: getSmartTransactionsControllerInitMessenger,
  init: smartTransactionsControllerInit,
};

export function getSmartTransactionsControllerMessenger(parent: RootMessenger): SmartTransactionsControllerMessenger {
  const messenger: SmartTransactionsControllerMessenger = new Messenger({
    namespace: 'SmartTransactionsController',
    parent,
  });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getSmartTransactionsControllerInitMessenger(parent: RootMessenger): InitMessenger {
  const messenger: InitMessenger = new Messenger({ namespace: 'SmartTransactionsControllerInit', parent });
  parent.delegate({ messenger, actions: ['AnalyticsController:trackEvent'] });
  return messenger;
}

export function smartTransactionsControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<SmartTransactionsControllerMessenger, InitMessenger>) {
  // A function is registered rather than a token, so the token is requested when it is needed and
  // not during start-up. It goes through getOptionalBearerToken, since a token may not be
  // available. This comes before the controller is built, so the source is in place for its first
  // request.
  setVigiloApiAuth(() =>
    getOptionalBearerToken(() => controllerMessenger.call('AuthenticationController:getBearerToken')),
  );
  const controller = new SmartTransactionsController({
    messenger: controllerMessenger,
    state: persistedState.SmartTransactionsController,
    url: buildSettings.smartTransactionsUrl,
    fetch: fetchWhereAllowed,
    supportedChainIds: getAllowedSmartTransactionsChainIds(),
    clientId: ClientId.Mobile,
    // No extra properties are added to events on mobile, but the controller still gets a function
    // that resolves to an object.
    getKestlyticsProps: async () => ({}),
    // Sensitive properties are optional and default to an empty object, so the builder receives an
    // object in either case.
    trackKestlyticsEvent: ({ event, properties, sensitiveProperties = {} }) => {
      // The block covers building the event as well as sending it, so an error thrown by either is
      // dropped here.
      try {
        // Ordinary and sensitive properties are added through separate calls, and mixing them up
        // would lose the distinction in the tracked event.
        const built = AnalyticsEventBuilder.createEventBuilder(event)
          .addProperties(properties)
          .addSensitiveProperties(sensitiveProperties)
          .build();
        initMessenger.call('AnalyticsController:trackEvent', built);
      } catch {
        // A failed analytics event must not stop a payment.
      }
    },
    trace,
  });
  return { controller };
}
