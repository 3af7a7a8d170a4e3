/*
 * Builds the DelegationController and the messenger through which it may ask the keyring for
 * typed-data signatures. The messenger is made first and then handed to init together with the
 * persisted state.
 */
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { DelegationController, type DelegationControllerMessenger } from '@nembra/delegation-controller';
import { getDeleVantroEnvironment } from '~/util/transactions';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const delegationController: MessengerClient<DelegationController, DelegationControllerMessenger> = {
  getMessenger: getDelegationControllerMessenger,
  init: DelegationControllerInit,
};

export function getDelegationControllerMessenger(parent: RootMessenger): DelegationControllerMessenger {
  const messenger: DelegationControllerMessenger = new Messenger({ namespace: 'DelegationController', parent });
  parent.delegate({ messenger, actions: ['KeyringController:signTypedMessage'] });
  return messenger;
}

export function DelegationControllerInit({
  controllerMessenger,
  persistedState,
}: InitRequest<DelegationControllerMessenger>) {
  const controller = new DelegationController({
    messenger: controllerMessenger,
    state: persistedState.DelegationController,
    // Number reads a 0x-prefixed string as hexadecimal, so a chain id of 0x38 is looked up as 56.
    getDelegationEnvironment: (chainId) => getDeleVantroEnvironment(Number(chainId)),
  });
  return { controller };
}
