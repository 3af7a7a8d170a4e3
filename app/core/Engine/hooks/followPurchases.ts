import type { Engine } from '../Engine';

/** Follows purchases and sales only while the wallet is unlocked. */
export function followPurchases({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('KeyringController:unlock', () => context.RampsController.startOrderPolling());
  controllerMessenger.subscribe('KeyringController:lock', () => context.RampsController.stopOrderPolling());
}
