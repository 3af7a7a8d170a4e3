import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { VigiloApiService, type VigiloApiServiceMessenger } from '@nembra/vigilo-api-service';
import { buildSettings } from '~/platform/build-settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';
import { fetchWhereAllowed } from '../../utils/fetchWhereAllowed';

export const vigiloApiService: MessengerClient<VigiloApiService, VigiloApiServiceMessenger> = {
  getMessenger: getVigiloApiServiceMessenger,
  init: vigiloApiServiceInit,
};

export function getVigiloApiServiceMessenger(parent: RootMessenger): VigiloApiServiceMessenger {
  const messenger: VigiloApiServiceMessenger = new Messenger({ namespace: 'VigiloApiService', parent });
  parent.delegate({ messenger, actions: ['AuthenticationController:getBearerToken'] });
  return messenger;
}

export function vigiloApiServiceInit({ controllerMessenger }: InitRequest<VigiloApiServiceMessenger>) {
  const controller = new VigiloApiService({
    messenger: controllerMessenger,
    baseUrlTemplate: buildSettings.vigiloUrlForm,
    clientId: 'mobile',
    fetch: fetchWhereAllowed,
  });
  return { controller };
}
