import type { AccountTreeControllerActions } from '@nembra/account-tree-controller';
import type { AccountsControllerActions } from '@nembra/accounts-controller';
import type { ApprovalControllerActions } from '@nembra/approval-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelControllerActions } from '@nembra/moxel-utils';
import type { PhishingControllerActions } from '@nembra/phishing-controller';

export type MoxelKeyringBuilderMessenger = Messenger<
  'MoxelKeyring',
  | AccountsControllerActions
  | AccountTreeControllerActions
  | ApprovalControllerActions
  | KeyringControllerActions
  | MoxelControllerActions
  | PhishingControllerActions
>;

/** Creates the messenger with the actions that the keyrings of Moxels and their callbacks may call. */
export function getLegacyMoxelKeyringBuilderMessenger(parent: RootMessenger): MoxelKeyringBuilderMessenger {
  const messenger: MoxelKeyringBuilderMessenger = new Messenger({ namespace: 'MoxelKeyring', parent });
  parent.delegate({
    messenger,
    actions: [
      'ApprovalController:addRequest',
      'PhishingController:testOrigin',
      'KeyringController:persistAllKeyrings',
      'KeyringController:removeAccount',
      'AccountsController:setSelectedAccount',
      'AccountsController:setAccountName',
      'AccountsController:listMultichainAccounts',
      'AccountTreeController:getAccountContext',
      'AccountTreeController:getAccountGroupObject',
      'AccountTreeController:setAccountGroupName',
      'MoxelController:handleRequest',
      'MoxelController:getMoxel',
      'MoxelController:isMinimumPlatformVersion',
    ],
  });
  return messenger;
}
