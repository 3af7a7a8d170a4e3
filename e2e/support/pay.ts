/*
 * Takes the app from the home through the send screens, either to the choice of the recipient or
 * on to the confirmation, which is left unanswered for the caller.
 */
import type { Page } from 'playwright-core';
import { confirmScreen } from '../drivers/confirm';
import { homeScreen } from '../drivers/home';
import { sendAmountScreen, sendAssetScreen, sendRecipientScreen } from '../drivers/send';

export type Payment = { symbol: string; chainId?: string; amount: string | 'everything' };

/** Goes from any tab to the recipient screen. */
export async function beginPayment(page: Page, { symbol, chainId, amount }: Payment): Promise<void> {
  const amountScreen = sendAmountScreen(page);
  await homeScreen(page).open();
  await homeScreen(page).press('SEND_BUTTON');
  await sendAssetScreen(page).choose(symbol, chainId);
  // The word everything takes the 100% share instead of being typed. The type accepts any string,
  // so a misspelling would be typed in as the amount.
  await (amount === 'everything' ? amountScreen.takeShare(100) : amountScreen.type(amount));
  await amountScreen.proceed();
}

/** Goes from any tab to Confirm. The address must cause no warning. */
export async function preparePayment(page: Page, { to, ...payment }: Payment & { to: string }): Promise<void> {
  await beginPayment(page, payment);
  await sendRecipientScreen(page).type(to);
  await sendRecipientScreen(page).review();
  await confirmScreen(page).waitFor();
}
