import { isEvmAccountType } from '@nembra/primitives';
import type { Engine } from '../Engine';

/** Behind a lock nobody is asked what is staked or lent. What a payment has changed of it meanwhile is read at the unlock. */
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
