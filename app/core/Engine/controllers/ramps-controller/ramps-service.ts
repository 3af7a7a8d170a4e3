import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { RampsEnvironment, RampsService, type RampsServiceMessenger, type RampsUrls } from '@nembra/ramps-controller';
import { buildSettings } from '~/platform/build-settings';
import { getRampCallbackBaseUrl } from '~/util/ramps';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

export const rampsService: MessengerClient<RampsService, RampsServiceMessenger> = {
  getMessenger: getRampsServiceMessenger,
  init: rampsServiceInit,
};

/** There is only one environment. Its addresses come from the build settings. */
export const getRampsEnvironment = (): RampsEnvironment => RampsEnvironment.Production;
export const getRampsContext = () => 'mobile-android';

export const RAMPS_REDIRECT_URL = getRampCallbackBaseUrl();
const RAMPS_URLS: RampsUrls = {
  [RampsEnvironment.Production]: {
    orders: buildSettings.onRampUrl,
    regions: buildSettings.onRampCacheUrl,
    callback: RAMPS_REDIRECT_URL,
  },
};

export function getRampsServiceMessenger(parent: RootMessenger): RampsServiceMessenger {
  const messenger: RampsServiceMessenger = new Messenger({ namespace: 'RampsService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function rampsServiceInit({ controllerMessenger }: InitRequest<RampsServiceMessenger>) {
  const controller = new RampsService({
    messenger: controllerMessenger,
    environment: getRampsEnvironment(),
    context: getRampsContext(),
    fetch: fetchWhereAllowed,
    urls: RAMPS_URLS,
  });
  return { controller };
}
