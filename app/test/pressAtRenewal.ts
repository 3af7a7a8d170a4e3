import { onTestFinished, vi } from 'vitest';
import type { Locator } from 'vitest/browser';
import { Engine } from '~/core/Engine';

/**
 * Presses a button at the moment when the renewal of a payment's price begins. The screen still shows the button as it
 * was before.
 */
export async function pressAtRenewal(transactionId: string, button: Locator): Promise<void> {
  await startRenewal(transactionId, () => (button.element() as HTMLElement).click());
}

/** Lets the price of a payment become too old, and runs `act` as soon as its renewal begins. */
export async function startRenewal(transactionId: string, act: () => void = () => undefined): Promise<void> {
  const { context, controllerMessenger } = Engine;
  const readClock = Date.now.bind(Date);
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => readClock() + 31_000);
  onTestFinished(() => clock.mockRestore());
  await new Promise<void>((resolve) => {
    const note = () => {
      if (!context.TransactionPayController.state.transactionData[transactionId]?.isLoading) return;
      controllerMessenger.unsubscribe('TransactionPayController:stateChange', note);
      clock.mockRestore();
      queueMicrotask(() => {
        act();
        resolve();
      });
    };
    controllerMessenger.subscribe('TransactionPayController:stateChange', note);
  });
}
