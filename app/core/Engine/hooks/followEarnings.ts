import { isEvmAccountType } from '@nembra/primitives';
import type { Engine } from '../Engine';

/**
 * Staking and lending positions are not requested while the wallet is locked. If a payment is confirmed meanwhile, the
 * unlock refreshes them.
 */
export function followEarnings({ context, controllerMessenger }: Engine): void {
  let isOutdated = false;
  controllerMessenger.subscribe('TransactionController:transactionConfirmed', () => {
    isOutdated ||= !context.KeyringController.isUnlocked();
  });
  controllerMessenger.subscribe('KeyringController:unlock', () => {
    if (!isOutdated) return;
    isOutdated = false;
    const accounts = context.AccountTreeController.getAccountsFromSelectedAccountGroup();
    const address = accounts.find(({ type }) => isEvmAccountType(type))?.address;
    if (address) void context.EarnController.refreshEarnPortfolio(address, { resetCache: true });
  });
}
