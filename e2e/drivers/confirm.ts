/*
 * Drives the confirmation of a request: reading its details, changing the fee, acknowledging
 * alerts, and confirming or rejecting. The small helpers read, press and closed carry most steps,
 * and actions that close something wait until it has left the page. Set the fee and acknowledge
 * alerts before confirm, which waits for the whole confirmation to disappear.
 */
import type { Page } from 'playwright-core';
import { strings } from '~/locales/i18n';
import {
  AlertModalSelectorsIDs,
  ConfirmationRowComponentIDs,
  ConfirmationSelectorsIDs,
  GasFeeModalSelectorsIDs,
} from '~/screens/Confirmations/testIds';

/**
 * The keys double as names of the input fields, since setFee passes each one to the input
 * selector.
 */
type CustomFee = { maxFeePerGas?: string; maxPriorityFeePerGas?: string; gasPrice?: string; gas?: string };

export function confirmScreen(page: Page) {
  const screen = page.getByTestId(ConfirmationSelectorsIDs.CONTAINER);
  // Line breaks between elements become single spaces, so an amount and its symbol on two lines
  // read as "0.25 ETH".
  const read = async (testId: string) => (await page.getByTestId(testId).innerText()).replace(/\s+/g, ' ').trim();
  const press = (testId: string) => page.getByTestId(testId).click();
  const closed = (testId: string) => page.getByTestId(testId).waitFor({ state: 'detached' });

  return {
    waitFor: () => screen.waitFor(),
    /** "0.25 ETH". */
    readAmount: () => read(ConfirmationRowComponentIDs.HERO_AMOUNT),
    readRecipient: () => read(ConfirmationRowComponentIDs.RECIPIENT),
    readFee: () => read(ConfirmationRowComponentIDs.GAS_FEES_DETAILS),
    readBlockingAlert: () => read(AlertModalSelectorsIDs.BLOCKING_MESSAGE),
    readFailure: () => read(ConfirmationSelectorsIDs.FAILURE),
    unfoldFailure: () => page.getByRole('button', { name: strings('confirm.failure.details') }).click(),
    closeFailure: () => press(ConfirmationSelectorsIDs.FAILURE_CLOSE_BUTTON),
    /** Resolves when the request has been sent or has failed. */
    async confirm(): Promise<void> {
      await press(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
      await closed(ConfirmationSelectorsIDs.CONTAINER);
    },
    async reject(): Promise<void> {
      await press(ConfirmationSelectorsIDs.CANCEL_BUTTON);
      await closed(ConfirmationSelectorsIDs.CONTAINER);
    },
    /** Acknowledges a warning, such as one about the zero address, and returns its text. */
    async acknowledgeAlert(): Promise<string> {
      await page.getByRole('button', { name: /^Review alert/ }).click();
      await press(AlertModalSelectorsIDs.ALERT_MODAL_CHECKBOX);
      // The text has to be read before the next click, which closes the alert.
      const words = await read(AlertModalSelectorsIDs.CONTAINER);
      await press(AlertModalSelectorsIDs.GOT_IT_BUTTON);
      await closed(AlertModalSelectorsIDs.CONTAINER);
      return words;
    },
    /** Sets a speed, or prices in gwei and a gas limit. */
    async setFee(fee: 'low' | 'medium' | 'high' | CustomFee): Promise<void> {
      await press(GasFeeModalSelectorsIDs.EDIT_BUTTON);
      // A named speed is chosen by its own option; an object of prices opens the custom fields.
      await press(GasFeeModalSelectorsIDs.option(typeof fee === 'string' ? fee : 'custom'));
      if (typeof fee !== 'string') {
        // Touches just the fields given: { gasPrice: '5', gas: '21000' } fills two inputs and
        // leaves the others as they were.
        for (const [field, text] of Object.entries(fee))
          await page.getByTestId(GasFeeModalSelectorsIDs.input(field)).fill(text);
        await press(GasFeeModalSelectorsIDs.SAVE_BUTTON);
      }
      // A named speed closes the sheet without a save, so both paths meet in this wait.
      await closed(GasFeeModalSelectorsIDs.CONTAINER);
    },
  };
}
