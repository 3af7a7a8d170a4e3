import type { ActionsOf, Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions } from '@nembra/keyring-controller';
import type { Json } from '@nembra/primitives';

/** A request as it reaches a Moxel's handler. */
export type MoxelRequest = {
  moxelId: string;
  /** Who asks. */
  origin: string;
  handler: string;
  request: { id?: string; jsonrpc?: '2.0'; method: string; params?: Record<string, Json> };
};

/** `entropySource` is the id of the HD keyring that holds the phrase. */
export type MessageSignerRequest =
  | { method: 'getPublicKey'; params: { entropySource: string } }
  | { method: 'signMessage'; params: { entropySource: string; message: string } };

export type MessageSignerActions = ActionsOf<
  'MoxelController',
  { handleRequest(request: MoxelRequest): Promise<unknown> }
>;
export type MessageSignerMessenger = Messenger<'MoxelController', MessageSignerActions | KeyringControllerActions>;
