/*
 * Describes the requests that the signer takes and the one controller action that it calls.
 */
import type { KeyringSelector, KeyringV2, SelectedKeyring } from '@nembra/keyring-controller';
import type { MoxelRpcRequest } from '@nembra/moxel-utils';

export type MoxelRequest = MoxelRpcRequest;

/** `entropySource` is the id of the phrase's HD keyring. */
export type MessageSignerRequest =
  | { method: 'getPublicKey'; params: { entropySource: string } }
  | { method: 'signMessage'; params: { entropySource: string; message: string } };

export type MessageSignerMessenger = {
  /**
   * The result is `unknown`, so whoever needs the hex string has to check or cast it.
   */
  call(
    action: 'KeyringController:withKeyringV2Unsafe',
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<unknown>,
  ): Promise<unknown>;
};
