/*
 * Translates the controller's calls by address into calls by account id on the wrapped keyring,
 * and passes interruption and wiping on to it.
 */
import { EthKeyringV1Adapter, KeyringType } from '@nembra/keyring-controller';
import type { MoxelKeyring } from './MoxelKeyring';

/** Lets the keyring controller hold a Moxel's keyring. */
export class MoxelKeyringV1Adapter extends EthKeyringV1Adapter<MoxelKeyring> {
  override async removeAccount(address: string): Promise<void> {
    const account = this.inner.lookupByAddress(address);
    if (!account) throw new Error(`Account '${address}' not found`);
    // Resolves once the account is gone locally, without waiting for the Moxel.
    await this.inner.deleteAccount(account.id);
  }

  interrupt(): void {
    this.inner.interrupt();
  }

  wipe(): void {
    this.inner.destroy();
  }
}

export function isMoxelKeyringV1Adapter(value: unknown): value is MoxelKeyringV1Adapter {
  const keyring = value as Partial<MoxelKeyringV1Adapter> | null | undefined;
  // Tests the shape, not the class; null and undefined give false.
  return keyring?.type === KeyringType.Moxel && typeof keyring.unwrap === 'function';
}
