import { isRecord } from '@nembra/primitives';
import type { AuthKeyPair } from '@nembra/toprf-secure-backup';
import { base64 } from '@scure/base';
import { SeedlessOnboardingControllerErrorMessage } from './errors';

/** The content of the controller's own vault. */
export type VaultData = {
  toprfEncryptionKey: Uint8Array;
  toprfPwEncryptionKey: Uint8Array;
  toprfAuthKeyPair: AuthKeyPair;
  accessToken: string;
};

type SerializedVaultData = Record<'toprfEncryptionKey' | 'toprfPwEncryptionKey' | 'accessToken', string> & {
  toprfAuthKeyPair: { sk: string; pk: string };
};

export function serializeVaultData({
  toprfEncryptionKey,
  toprfPwEncryptionKey,
  toprfAuthKeyPair: { sk, pk },
  accessToken,
}: VaultData): string {
  return JSON.stringify({
    toprfEncryptionKey: base64.encode(toprfEncryptionKey),
    toprfPwEncryptionKey: base64.encode(toprfPwEncryptionKey),
    toprfAuthKeyPair: { sk: base64.encode(sk), pk },
    accessToken,
  } satisfies SerializedVaultData);
}

/** Reads the decrypted data. Errors never quote it. */
export function deserializeVaultData(decrypted: unknown): VaultData {
  const data = parse(decrypted);
  return {
    toprfEncryptionKey: base64.decode(data.toprfEncryptionKey),
    toprfPwEncryptionKey: base64.decode(data.toprfPwEncryptionKey),
    toprfAuthKeyPair: { sk: base64.decode(data.toprfAuthKeyPair.sk), pk: data.toprfAuthKeyPair.pk },
    accessToken: data.accessToken,
  };
}

function parse(decrypted: unknown): SerializedVaultData {
  const data = (() => {
    try {
      return typeof decrypted === 'string' ? (JSON.parse(decrypted) as unknown) : undefined;
    } catch {
      return undefined;
    }
  })();
  if (!isValidVaultData(data)) throw new Error(SeedlessOnboardingControllerErrorMessage.VaultDataError);
  return data;
}

function isValidVaultData(data: unknown): data is SerializedVaultData {
  if (!isRecord(data) || !isRecord(data.toprfAuthKeyPair)) return false;
  const { toprfEncryptionKey, toprfPwEncryptionKey, accessToken, toprfAuthKeyPair } = data;
  const texts = [toprfEncryptionKey, toprfPwEncryptionKey, accessToken];
  return [...texts, toprfAuthKeyPair.sk, toprfAuthKeyPair.pk].every((text) => typeof text === 'string');
}
