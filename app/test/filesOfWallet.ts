import { KeyringTypes } from '@nembra/keyring-controller';
import { toChecksumAddress } from '@nembra/primitives';
import { createEncryptor } from '@nembra/vault-encryptor';
import type { TestWallet } from 'local-world/wallets';
import { createCrypto } from '~/platform/crypto/createCrypto';

/** The files of a phone with this wallet, by name. The wallet's recovery phrase is backed up. */
export async function filesOfWallet(wallet: TestWallet): Promise<Record<string, string>> {
  const vault = await createVault(wallet);
  const user = { existingUser: true, passwordSet: true, seedphraseBackedUp: true };
  // The home screen's questions are already answered.
  const security = { dataCollectionForMarketing: false };
  const legalNotices = { isPna25Acknowledged: true };
  const pushPermission = { isOsPromptRequested: false, isPrePromptAnswered: true };
  const slices = { user, onboarding: { completedOnboarding: true }, security, legalNotices, pushPermission };
  return {
    'persist-KeyringController': JSON.stringify({ vault }),
    'persist-root': JSON.stringify(slices),
    VAULT_BACKUP: vault,
  };
}

// A vault stores its number of key derivation rounds. With few rounds it opens immediately.
export function createVault({
  recoveryPhrase,
  password,
  addresses,
}: Pick<TestWallet, 'recoveryPhrase' | 'password' | 'addresses'>): Promise<string> {
  const crypto = createCrypto(globalThis.crypto);
  const encryptor = createEncryptor({ crypto, derivationOptions: { algorithm: 'PBKDF2', params: { iterations: 2 } } });
  const accounts = addresses.map((address, index) => ({ index, address: toChecksumAddress(address) }));
  const data = { mnemonic: recoveryPhrase, accounts };
  return encryptor.encrypt(password, [
    { type: KeyringTypes.hd, data, metadata: { id: crypto.randomUuid(), name: '' } },
  ]);
}
