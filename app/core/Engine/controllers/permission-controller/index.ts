import type { AccountsControllerActions } from '@nembra/accounts-controller';
import {
  type CaveatSpecificationHooks,
  getCaveatSpecifications,
  getPermissionSpecifications,
  unrestrictedMethods,
} from '@nembra/caip25';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { NetworkControllerActions } from '@nembra/network-controller';
import { PermissionController, type PermissionControllerMessenger } from '@nembra/permission-controller';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

type PermissionControllerInitMessenger = Messenger<
  'PermissionControllerInit',
  AccountsControllerActions | NetworkControllerActions
>;

export const permissionController: MessengerClient<
  PermissionController,
  PermissionControllerMessenger,
  PermissionControllerInitMessenger
> = {
  getMessenger: getPermissionControllerMessenger,
  getInitMessenger: getPermissionControllerInitMessenger,
  init: permissionControllerInit,
};

export function getPermissionControllerMessenger(parent: RootMessenger): PermissionControllerMessenger {
  const messenger: PermissionControllerMessenger = new Messenger({ namespace: 'PermissionController', parent });
  parent.delegate({
    messenger,
    actions: [
      'ApprovalController:addRequest',
      'ApprovalController:hasRequest',
      'ApprovalController:acceptRequest',
      'ApprovalController:rejectRequest',
      'SubjectMetadataController:getSubjectMetadata',
    ],
  });
  return messenger;
}

export function getPermissionControllerInitMessenger(parent: RootMessenger): PermissionControllerInitMessenger {
  const messenger: PermissionControllerInitMessenger = new Messenger({ namespace: 'PermissionControllerInit', parent });
  parent.delegate({
    messenger,
    actions: ['AccountsController:listAccounts', 'NetworkController:findNetworkClientIdByChainId'],
  });
  return messenger;
}

export function permissionControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<PermissionControllerMessenger, PermissionControllerInitMessenger>) {
  const hooks: CaveatSpecificationHooks = {
    listAccounts: (...args) => initMessenger.call('AccountsController:listAccounts', ...args),
    findNetworkClientIdByChainId: (...args) =>
      initMessenger.call('NetworkController:findNetworkClientIdByChainId', ...args),
    // Other chains join with the extensions that serve them.
    isNonEvmScopeSupported: () => false,
    getNonEvmAccountAddresses: () => [],
  };
  return {
    controller: new PermissionController({
      messenger: controllerMessenger,
      state: persistedState.PermissionController,
      caveatSpecifications: getCaveatSpecifications(hooks),
      permissionSpecifications: getPermissionSpecifications(),
      unrestrictedMethods,
    }),
  };
}
