import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/**
 * Adds the missing accounts on other chains to every account group, recreates those that a Moxel has lost, and
 * requests the history of all of them. Never fails: a chain that does not answer is asked again after the next login.
 */
export async function bringMoxelAccountsUpToDate(): Promise<void> {
  try {
    const { AccountsController, MultichainAccountService, MultichainTransactionsController } = EngineHolder.context;
    await MultichainAccountService.alignWallets();
    await MultichainAccountService.resyncAccounts();
    const kept = AccountsController.listMultichainAccounts().filter(({ metadata }) => metadata.moxel);
    await Promise.all(kept.map(({ id }) => MultichainTransactionsController.updateTransactionsForAccount(id)));
  } catch (error) {
    AppLogger.error(error, 'The accounts on other chains could not be brought up to date');
  }
}
