import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { PhishingController, type PhishingControllerMessenger } from '@nembra/phishing-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const phishingController: MessengerClient<PhishingController, PhishingControllerMessenger> = {
  getMessenger: getPhishingControllerMessenger,
  init: phishingControllerInit,
};

export function getPhishingControllerMessenger(parent: RootMessenger): PhishingControllerMessenger {
  const messenger: PhishingControllerMessenger = new Messenger({ namespace: 'PhishingController', parent });
  parent.delegate({
    messenger,
    actions: ['AddressBookController:getState', 'TransactionController:getState'],
    events: ['AddressBookController:stateChange', 'TransactionController:stateChange'],
  });
  return messenger;
}

/** No stored state is passed: an old verdict says nothing about a site today. */
export function phishingControllerInit({ controllerMessenger: messenger }: InitRequest<PhishingControllerMessenger>) {
  return {
    controller: new PhishingController({
      messenger,
      baseUrl: buildSettings.phishingUrl,
      mayAskServices: () => selectBasicFunctionalityEnabled(ReduxService.store.getState()),
    }),
  };
}
