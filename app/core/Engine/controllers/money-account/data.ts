/*
 * Builds the two services that supply money account data. The API service fetches with a bearer
 * token from the authentication controller; the balance service calls that service's
 * fetchPositions through the messenger and also uses network clients and remote feature flags.
 * Both report their fetches through one tracing helper, which adds the state of the app to each
 * trace.
 */
import { Messenger, type RootMessenger, type TraceRequest } from '@nembra/controller-host';
import {
  Env,
  MoneyAccountApiDataService,
  type MoneyAccountApiDataServiceMessenger,
  MoneyAccountBalanceService,
  type MoneyAccountBalanceServiceMessenger,
} from '@nembra/money-account-controller';
import { appState } from '~/platform/app-state';
import { buildSettings } from '~/platform/build-settings';
import { AppLogger } from '~/util/logger';
import { TraceOperation, trace } from '~/util/trace';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const moneyAccountApiDataService: MessengerClient<
  MoneyAccountApiDataService,
  MoneyAccountApiDataServiceMessenger
> = { getMessenger: getMoneyAccountApiDataServiceMessenger, init: moneyAccountApiDataServiceInit };

export const moneyAccountBalanceService: MessengerClient<
  MoneyAccountBalanceService,
  MoneyAccountBalanceServiceMessenger
> = { getMessenger: getMoneyAccountBalanceServiceMessenger, init: moneyAccountBalanceServiceInit };

export function getMoneyAccountApiDataServiceMessenger(parent: RootMessenger): MoneyAccountApiDataServiceMessenger {
  const messenger: MoneyAccountApiDataServiceMessenger = new Messenger({
    namespace: 'MoneyAccountApiDataService',
    parent,
  });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function getMoneyAccountBalanceServiceMessenger(parent: RootMessenger): MoneyAccountBalanceServiceMessenger {
  const messenger: MoneyAccountBalanceServiceMessenger = new Messenger({
    namespace: 'MoneyAccountBalanceService',
    parent,
  });
  // The balance service never holds the API service itself. Without fetchPositions in this list it
  // could not reach that source.
  parent.delegate({
    messenger,
    actions: [
      'NetworkController:getNetworkConfigurationByChainId',
      'NetworkController:getNetworkClientById',
      'RemoteFeatureFlagController:getState',
      'MoneyAccountApiDataService:fetchPositions',
    ],
    events: ['RemoteFeatureFlagController:stateChange'],
  });
  return messenger;
}

export function moneyAccountApiDataServiceInit({
  controllerMessenger,
}: InitRequest<MoneyAccountApiDataServiceMessenger>) {
  // One build setting fills the entry of each environment, so the address follows the build and
  // not the env value below.
  const url = buildSettings.moneyAccountApiUrl;
  const controller = new MoneyAccountApiDataService({
    messenger: controllerMessenger,
    env: Env.PRD,
    urls: { [Env.DEV]: url, [Env.UAT]: url, [Env.PRD]: url },
    trace: traceMoneyAccountDataFetch,
  });
  return { controller };
}

export function moneyAccountBalanceServiceInit({
  controllerMessenger,
}: InitRequest<MoneyAccountBalanceServiceMessenger>) {
  const controller = new MoneyAccountBalanceService({
    messenger: controllerMessenger,
    vedaApiUrl: buildSettings.vedaApiUrl,
    trace: traceMoneyAccountDataFetch,
    // The network client has already retried by itself, and the other source is waiting.
    policyOptions: { maxRetries: 1 },
    // Logged and not reported as an error, since one failed source still leaves the other.
    onSourceFailure: (error) => AppLogger.log('A source of the money balance failed', error),
  });
  // Must follow construction, and unlike the Earn start it returns nothing that is waited for
  // here.
  controller.init();
  return { controller };
}

/**
 * The spread comes first, so op and data replace those of the request. The request's own data is
 * kept inside the new data, except that app_state is overwritten; a request without data gives
 * just app_state. A caller that only wants to record a trace may leave out the callback, and a
 * no-op runs instead.
 */
function traceMoneyAccountDataFetch(request: TraceRequest, callback: () => void = () => {}) {
  const data = { ...request.data, app_state: appState.current() };
  return trace({ ...request, op: TraceOperation.MoneyAccountDataFetch, data }, callback);
}
