import { AppLogger } from '~/util/logger';
import { endOtherVornSessions } from '~/util/vorn/session-storage';
import type { Engine } from '../Engine';

/** Erases the VORN tokens of accounts that were removed from the wallet. */
export function endRemovedVornSessions({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('AccountsController:accountsRemoved', () => {
    const addresses = context.AccountsController.listMultichainAccounts().map(({ address }) => address);
    endOtherVornSessions(addresses).catch((error) =>
      AppLogger.error(error, 'The VORN tokens of a removed account could not be erased'),
    );
  });
}
