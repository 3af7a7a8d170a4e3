import {
  type HdKeyringV2,
  type KeyringSelector,
  KeyringType,
  type KeyringV2,
  type SelectedKeyring,
} from '@nembra/keyring-controller';

export type SeedMessenger = {
  call(
    action: 'KeyringController:withKeyringV2Unsafe',
    selector: KeyringSelector<KeyringV2>,
    operation: (selected: SelectedKeyring<KeyringV2>) => Promise<unknown>,
  ): Promise<unknown>;
};

/** Returns a copy of a recovery phrase's seed; without an id that of the primary phrase. The caller must wipe it. */
export async function getMnemonicSeed(messenger: SeedMessenger, entropySourceId?: string): Promise<Uint8Array> {
  if (!entropySourceId) {
    const seed = await readSeed(messenger, { type: KeyringType.Hd, index: 0 });
    if (!seed) throw new Error('Primary keyring mnemonic unavailable.');
    return seed;
  }
  const seed = await readSeed(messenger, { id: entropySourceId }).catch(() => undefined);
  if (!seed) throw new Error(`Entropy source with ID "${entropySourceId}" not found.`);
  return seed;
}

function readSeed(
  messenger: SeedMessenger,
  selector: { id: string } | { type: string; index: number },
): Promise<Uint8Array | undefined> {
  return messenger.call('KeyringController:withKeyringV2Unsafe', selector, async ({ keyring }) =>
    keyring.type === KeyringType.Hd ? (keyring as HdKeyringV2).seed : undefined,
  ) as Promise<Uint8Array | undefined>;
}
