import type { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { MoxelControllerActions, MoxelControllerEvents, MoxelRpcRequest } from '@nembra/moxel-utils';

export type MoxelRequest = MoxelRpcRequest;

/** `entropySource` is the id of the HD keyring that holds the phrase. */
export type MessageSignerRequest =
  | { method: 'getPublicKey'; params: { entropySource: string } }
  | { method: 'signMessage'; params: { entropySource: string; message: string } };

export type MessageSignerActions = MoxelControllerActions;
export type MessageSignerMessenger = Messenger<
  'MoxelController',
  MoxelControllerActions | KeyringControllerActions,
  MoxelControllerEvents
>;
