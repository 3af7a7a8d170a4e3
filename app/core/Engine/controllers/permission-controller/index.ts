import {
  type CaveatSpecificationHooks,
  getCaveatSpecifications,
  getPermissionSpecifications,
  unrestrictedMethods,
} from '@nembra/caip25';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  getMoxelCaveatSpecifications,
  getMoxelPermissionSpecifications,
  type MoxelPermissionsMessenger,
} from '@nembra/moxel-rpc-methods';
import { PermissionController, type PermissionControllerMessenger } from '@nembra/permission-controller';
import { isMultichainWalletMoxel } from '~/constants/preinstalledMoxels';
import { locale } from '~/locales/i18n';
import { toLanguageCode } from '~/locales/languages';
import type { InitRequest, MessengerClient } from '../../initMessengerClients';

export const permissionController: MessengerClient<
  PermissionController,
  PermissionControllerMessenger,
  MoxelPermissionsMessenger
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

export function getPermissionControllerInitMessenger(parent: RootMessenger): MoxelPermissionsMessenger {
  const messenger: MoxelPermissionsMessenger = new Messenger({ namespace: 'PermissionControllerInit', parent });
  parent.delegate({
    messenger,
    actions: [
      'ApprovalController:addRequest',
      'AccountsController:listAccounts',
      'KeyringController:getState',
      'KeyringController:withKeyringV2Unsafe',
      'MultichainRoutingService:isSupportedScope',
      'MultichainRoutingService:getSupportedAccounts',
      'NetworkController:findNetworkClientIdByChainId',
      'MoxelController:clearMoxelState',
      'MoxelController:getMoxel',
      'MoxelController:getMoxelState',
      'MoxelController:handleRequest',
      'MoxelController:updateMoxelState',
      'MoxelInterfaceController:createInterface',
      'MoxelInterfaceController:getInterface',
      'MoxelInterfaceController:setInterfaceDisplayed',
      'MoxelAccountService:handleKeyringMoxelMessage',
      'NotificationServicesController:updateNembraNotificationsList',
    ],
    events: ['KeyringController:unlock'],
  });
  return messenger;
}

export function permissionControllerInit({
  controllerMessenger,
  initMessenger,
  persistedState,
}: InitRequest<PermissionControllerMessenger, MoxelPermissionsMessenger>) {
  const hooks: CaveatSpecificationHooks = {
    listAccounts: (...args) => initMessenger.call('AccountsController:listAccounts', ...args),
    findNetworkClientIdByChainId: (...args) =>
      initMessenger.call('NetworkController:findNetworkClientIdByChainId', ...args),
    isNonEvmScopeSupported: (scope) => initMessenger.call('MultichainRoutingService:isSupportedScope', scope),
    getNonEvmAccountAddresses: (scope) => initMessenger.call('MultichainRoutingService:getSupportedAccounts', scope),
  };
  return {
    controller: new PermissionController({
      messenger: controllerMessenger,
      state: persistedState.PermissionController,
      caveatSpecifications: { ...getCaveatSpecifications(hooks), ...getMoxelCaveatSpecifications() },
      permissionSpecifications: {
        ...getPermissionSpecifications(),
        ...getMoxelPermissionSpecifications(initMessenger, { getLocale: getLocaleFor }),
      },
      unrestrictedMethods,
    }),
  };
}

/**
 * The wallet's own Moxels write amounts, and need the region for that: "1,125 SOL" is a thousand times as much in Mexico
 * as in Spain. Others get the language.
 */
function getLocaleFor(moxelId: string): string {
  const language = toLanguageCode(locale) ?? 'en';
  return isMultichainWalletMoxel(moxelId) ? locale.replace(/^[^-]+/, language) : language;
}
