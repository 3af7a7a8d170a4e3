import { HdKeyring, SimpleKeyring } from '@nembra/keyring-controller';
import { type QrSyncSecretImport, QrSyncSecretTypes } from '@nembra/qr-sync-controller';
import { crypto } from '~/platform/crypto';

/** Returns the first address of a secret, by which its owner can recognise it. The secret is not stored. */
export async function getFirstAddress({ type, value }: QrSyncSecretImport): Promise<string> {
  if (type === QrSyncSecretTypes.PRIVATE_KEY) {
    const keyring = new SimpleKeyring();
    try {
      return keyring.importPrivateKey(value);
    } finally {
      keyring.wipe();
    }
  }
  const keyring = new HdKeyring({ crypto });
  try {
    await keyring.deserialize({ mnemonic: value });
    return keyring.getAddressAt(0);
  } finally {
    keyring.wipe();
  }
}
