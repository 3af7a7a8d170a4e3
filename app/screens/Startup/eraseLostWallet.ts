import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { resetWallet } from '~/screens/Login';

/**
 * Erases a wallet whose vault is lost, and resolves to whether it did: if the keys can be read again, nothing is
 * erased.
 */
export async function eraseLostWallet(): Promise<boolean> {
  // Only a running Engine can erase all data of the wallet.
  if (!(await EngineService.start({ givesUpLostVault: true }))) throw new Error('The Engine did not start');
  if (EngineHolder.state.KeyringController.vault) return false;
  await resetWallet();
  return true;
}
