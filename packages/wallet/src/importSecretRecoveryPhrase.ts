import { mnemonicPhraseToBytes } from '@nembra/keyring-controller';
import type { Wallet } from './Wallet';

/** Replaces the wallet's vault with that of a recovery phrase. An invalid phrase changes nothing. */
export async function importSecretRecoveryPhrase(
  { messenger }: Pick<Wallet, 'messenger'>,
  password: string,
  phrase: string,
): Promise<void> {
  await messenger.call('KeyringController:createNewVaultAndRestore', password, mnemonicPhraseToBytes(phrase));
}
