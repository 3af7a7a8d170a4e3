import { isKeyringNotFoundError, type KeyringV2 } from '@nembra/keyring-controller';
import { Engine } from '~/core/Engine';

/** The keyring through which one Moxel keeps accounts. */
type MoxelKeyring = KeyringV2 & { moxelId: string };

const isKeyringOf = (keyring: KeyringV2, moxelId: string): keyring is MoxelKeyring =>
  keyring.type === 'moxel' && (keyring as Partial<MoxelKeyring>).moxelId === moxelId;

/**
 * The addresses of the accounts that a Moxel keeps. Fails when they cannot be read: taken for none, they would go
 * without a warning.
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
