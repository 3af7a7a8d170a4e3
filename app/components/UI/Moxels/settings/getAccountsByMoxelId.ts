import { isKeyringNotFoundError, type KeyringV2 } from '@nembra/keyring-controller';
import { Engine } from '~/core/Engine';

/** The keyring that holds the accounts of one Moxel. */
type MoxelKeyring = KeyringV2 & { moxelId: string };

const isKeyringOf = (keyring: KeyringV2, moxelId: string): keyring is MoxelKeyring =>
  keyring.type === 'moxel' && (keyring as Partial<MoxelKeyring>).moxelId === moxelId;

/**
 * Addresses of the accounts that a Moxel manages. Throws when they cannot be read: an empty list would let them be
 * removed without a warning.
 */
export async function getAccountsByMoxelId(moxelId: string): Promise<string[]> {
  try {
    return await Engine.context.KeyringController.withKeyringV2(
      { filter: (keyring) => isKeyringOf(keyring, moxelId) },
      async ({ keyring }) => {
        if (!isKeyringOf(keyring, moxelId)) return [];
        return (await keyring.getAccounts()).map(({ address }) => address);
      },
    );
  } catch (error) {
    if (isKeyringNotFoundError(error)) return [];
    throw error;
  }
}
