import { KeyringTypes } from '@nembra/keyring-controller';
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import type { InternalAccount } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';

const EXPORTING_KEYRINGS: readonly string[] = [KeyringTypes.hd, KeyringTypes.simple];

export const hasPrivateKey = ({ metadata }: InternalAccount) => EXPORTING_KEYRINGS.includes(metadata.keyring.type);

/** Like `exportPrivateKeys`, but the user is verified by the wallet's passkey. */
export async function exportPrivateKeysWithPasskey(
  answer: AuthenticationResponse,
  accounts: readonly InternalAccount[],
): Promise<Map<string, string>> {
  const addresses = accounts.map(({ address }) => address);
  const keys = await EngineHolder.context.PasskeyController.exportAccountsWithPasskey(answer, addresses);
  return new Map(accounts.map(({ id }, index) => [id, keys[index] ?? '']));
}

/** Returns the keys by account id. The password is checked only once, because each check takes as long as an unlock. */
export async function exportPrivateKeys(
  password: string,
  accounts: readonly InternalAccount[],
): Promise<Map<string, string>> {
  const { KeyringController } = EngineHolder.context;
  await KeyringController.verifyPassword(password);
  const encryptionKey = await KeyringController.exportEncryptionKey();
  const keys = new Map<string, string>();
  for (const { id, address } of accounts)
    keys.set(id, await KeyringController.exportAccount({ encryptionKey }, address));
  return keys;
}
