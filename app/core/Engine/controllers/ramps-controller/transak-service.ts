/*
 * Sets up the client through which the app reaches Transak. The exported entry pairs a messenger
 * factory with an init function, and the messenger from the first reaches the second as
 * controllerMessenger. Init takes the service addresses from the build settings, and it shares the
 * context and the redirect address with the ramps service, so both describe the app in the same
 * way.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { TransakEnvironment, TransakService, type TransakServiceMessenger } from '@nembra/ramps-controller';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';
import { getRampsContext, RAMPS_REDIRECT_URL } from './ramps-service';

export const transakService: MessengerClient<TransakService, TransakServiceMessenger> = {
  getMessenger: getTransakServiceMessenger,
  init: transakServiceInit,
};

/**
 * The address table in transakServiceInit has an entry for Production alone, so another value
 * returned here needs its own entry there.
 */
export const getTransakEnvironment = (): TransakEnvironment => TransakEnvironment.Production;

export function getTransakServiceMessenger(parent: RootMessenger): TransakServiceMessenger {
  const messenger: TransakServiceMessenger = new Messenger({ namespace: 'TransakService', parent });
  // The service asks for its bearer token through this messenger, which has no other delegated
  // action.
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function transakServiceInit({ controllerMessenger }: InitRequest<TransakServiceMessenger>) {
  const controller = new TransakService({
    messenger: controllerMessenger,
    environment: getTransakEnvironment(),
    context: getRampsContext(),
    fetch: fetchWhereAllowed,
    referrerDomain: appInfo.bundleId,
    urls: {
      [TransakEnvironment.Production]: {
        gateway: buildSettings.transakGatewayUrl,
        onRamp: buildSettings.onRampUrl,
        widget: buildSettings.transakWidgetUrl,
      },
      redirect: RAMPS_REDIRECT_URL,
    },
  });
  return { controller };
}
