import { AssetsContractController, type AssetsContractControllerMessenger } from '@nembra/assets-contract-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const assetsContractController: MessengerClient<AssetsContractController, AssetsContractControllerMessenger> = {
  getMessenger: getAssetsContractControllerMessenger,
  init: assetsContractControllerInit,
};

export function getAssetsContractControllerMessenger(parent: RootMessenger): AssetsContractControllerMessenger {
  const messenger: AssetsContractControllerMessenger = new Messenger({ namespace: 'AssetsContractController', parent });
  parent.delegate({ messenger, actions: ['NetworkController:getNetworkClientById', 'NetworkController:getState'] });
  return messenger;
}

export function assetsContractControllerInit({ controllerMessenger }: InitRequest<AssetsContractControllerMessenger>) {
  return { controller: new AssetsContractController({ messenger: controllerMessenger }) };
}
