import { wait } from '@nembra/controller-host';
import type { TransactionPayControllerMessenger } from '../types';

/** Money takes a while to arrive, and the wallet may be locked by then. What follows needs a signature. */
export async function waitForUnlock(messenger: TransactionPayControllerMessenger): Promise<void> {
  if (messenger.call('KeyringController:getState').isUnlocked) return;
  await messenger.waitUntil('KeyringController:unlock');
  // The app's store lists the accounts again a moment later.
  await wait(500);
}
