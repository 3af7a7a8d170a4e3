import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { PasskeyController, type PasskeyControllerMessenger } from '@nembra/passkey-controller';
import { ReduxService } from '~/core/redux/ReduxService';
import { passkeySettings } from '~/platform/build-settings';
import { crypto } from '~/platform/crypto';
import { selectCompletedOnboarding } from '~/selectors/onboarding';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const passkeyController: MessengerClient<PasskeyController, PasskeyControllerMessenger> = {
  getMessenger: getPasskeyControllerMessenger,
  init: passkeyControllerInit,
};

export function getPasskeyControllerMessenger(parent: RootMessenger): PasskeyControllerMessenger {
  const messenger: PasskeyControllerMessenger = new Messenger({ namespace: 'PasskeyController', parent });
  parent.delegate({
    messenger,
    actions: [
      'KeyringController:verifyPassword',
      'KeyringController:exportEncryptionKey',
      'KeyringController:submitEncryptionKey',
      'KeyringController:changePassword',
      'KeyringController:exportSeedPhrase',
      'KeyringController:exportAccount',
    ],
  });
  return messenger;
}

export function passkeyControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<PasskeyControllerMessenger>) {
  const controller = new PasskeyController({
    messenger: controllerMessenger,
    state: persistedState.PasskeyController,
    crypto,
    rpId: passkeySettings.domain,
    expectedRPID: passkeySettings.domain,
    rpName: 'Vornel',
    expectedOrigin: passkeySettings.origins,
    getIsOnboardingCompleted: () => selectCompletedOnboarding(ReduxService.store.getState()),
  });
  return { controller };
}
