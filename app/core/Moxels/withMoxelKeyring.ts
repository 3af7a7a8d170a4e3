import type { Messenger } from '@nembra/controller-host';
import type { KeyringControllerActions, KeyringResponse, KeyringV2 } from '@nembra/keyring-controller';
import { isMoxelKeyring, type KeyringCall, type WithMoxelKeyring } from '@nembra/moxel-services';
import type { Json } from '@nembra/primitives';

export type KeyringMessenger = Messenger<'MultichainRoutingServiceInit', KeyringControllerActions>;

/**
 * Passes the Moxel keyring of an account to `operation`. This happens outside the lock of the keyrings, so that the
 * wallet can lock while a Moxel waits for the user.
 */
export const withMoxelKeyring = (
  messenger: KeyringMessenger,
  operation: Parameters<WithMoxelKeyring>[0],
): ReturnType<WithMoxelKeyring> =>
  operation({
    keyring: {
      submitRequest: ({ key, origin, originMetadata, scope, account, method, params }: KeyringCall) =>
        messenger.call(
          'KeyringController:withKeyringV2Unsafe',
          { filter: (keyring: KeyringV2) => isMoxelKeyring(keyring) && keyring.hasAccount(account) },
          async ({ keyring }): Promise<KeyringResponse | Json> => {
            if (!isMoxelKeyring(keyring)) throw new Error('Expected v2 Moxel keyring');
            const request = { method, params: params as Json[] | Record<string, Json> | undefined };
            return keyring.submitRequest({
              id: key ?? crypto.randomUUID(),
              origin,
              originMetadata,
              scope,
              account,
              request,
            });
          },
        ),
    },
  });
