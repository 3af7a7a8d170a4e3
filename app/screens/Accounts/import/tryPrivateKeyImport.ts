import { Authentication } from '~/core/Authentication';
import { refreshAccountActivity } from '~/core/Wallets';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { showAlert } from '~/util/alert';
import { describeBackupFailure } from './describeBackupFailure';

/** Imports a key and shows the success screen, or shows why it failed. Resolves to true when the account was added. */
export async function tryPrivateKeyImport(
  privateKey: string,
  { navigate }: Pick<NavigationReference, 'navigate'>,
): Promise<boolean> {
  try {
    const isImported = await Authentication.importAccountFromPrivateKey(privateKey);
    if (!isImported) {
      await Authentication.checkAndShowSeedlessPasswordOutdatedModal(true);
      return false;
    }
    navigate('ImportPrivateKeyView', { screen: 'ImportPrivateKeySuccess' });
    refreshAccountActivity();
    return true;
  } catch (error) {
    // The error is not reported, because it may quote the typed key.
    const failure = {
      title: strings('import_private_key.error_title'),
      message: strings('import_private_key.error_message'),
    };
    showAlert(describeBackupFailure(error) ?? failure);
    return false;
  }
}
