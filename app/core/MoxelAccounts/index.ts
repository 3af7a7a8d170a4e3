import { EngineHolder } from '~/core/Engine/holder';
import { AppLogger } from '~/util/logger';

/**
 * Gives every group of accounts those that it lacks on other chains, makes those again that a Moxel has lost, and asks for
 * what has happened to all of them. Never fails: a chain that cannot be asked now is asked after the next login.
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
