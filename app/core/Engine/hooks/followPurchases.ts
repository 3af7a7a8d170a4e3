import type { Engine } from '../Engine';

/** What is bought or sold for money is followed while the wallet is open. Behind a lock no provider is asked. */
export function followPurchases({ context, controllerMessenger }: Engine): void {
  controllerMessenger.subscribe('KeyringController:unlock', () => context.RampsController.startOrderPolling());
  controllerMessenger.subscribe('KeyringController:lock', () => context.RampsController.stopOrderPolling());
}
