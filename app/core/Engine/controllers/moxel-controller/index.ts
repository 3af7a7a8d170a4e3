import { Messenger, type RootMessenger } from '@nembra/controller-host';
import { MessageSigner, type MessageSignerMessenger } from '@nembra/message-signer';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const moxelController: MessengerClient<MessageSigner, MessageSignerMessenger> = {
  getMessenger: getMoxelControllerMessenger,
  init: ({ controllerMessenger }: InitRequest<MessageSignerMessenger>) => ({
    controller: new MessageSigner({ messenger: controllerMessenger }),
  }),
};

export function getMoxelControllerMessenger(parent: RootMessenger): MessageSignerMessenger {
  const messenger: MessageSignerMessenger = new Messenger({ namespace: 'MoxelController', parent });
  parent.delegate({ messenger, actions: ['KeyringController:withKeyringV2Unsafe'] });
  return messenger;
}
