import type { Page } from 'playwright-core';
import {
  MoneyActionButtonRowTestIds,
  MoneyActivityItemTestIds,
  MoneyBalanceCardTestIds,
  MoneyBalanceSummaryTestIds,
  MoneyFirstTimeDepositViewTestIds,
  MoneySendToViewTestIds,
  MoneyTransferSheetTestIds,
} from '~/components/UI/Money/testIds';

export function moneyScreens(page: Page) {
  const readText = async (testId: string) => (await page.getByTestId(testId).first().innerText()).replace(/\s+/g, '');
  return {
    /** Reads the balance from the card on the wallet's home. */
    readCard: () => readText(MoneyBalanceCardTestIds.BALANCE),
    /** Call it on the wallet's home. */
    open: () => page.getByTestId('money-balance-card-open').click(),
    /** Goes through the introduction, to the amount of the first deposit. */
    async getStarted(): Promise<void> {
      await page.getByTestId(MoneyBalanceCardTestIds.GET_STARTED_BUTTON).click();
      for (const title of ['every second', 'Yours to spend', 'Only you']) {
        await page.getByText(title).first().waitFor();
        await page.getByTestId('money-onboarding-next').click();
      }
    },
    greeting: page.getByTestId(MoneyFirstTimeDepositViewTestIds.RIVE_ANIMATION),
    leaveGreeting: () => page.getByTestId('money-first-time-deposit-button').click(),
    readBalance: () => readText(MoneyBalanceSummaryTestIds.BALANCE),
    /** Ends on the screen for the amount. */
    async transferTo(place: 'PERPS_ACCOUNT_OPTION' | 'PREDICTIONS_ACCOUNT_OPTION'): Promise<void> {
      await page.getByTestId(MoneyActionButtonRowTestIds.TRANSFER_BUTTON).click();
      await page.getByTestId(MoneyTransferSheetTestIds[place]).click();
    },
    /** Ends on the screen for the amount. */
    async sendTo(address: string): Promise<void> {
      await page.getByTestId(MoneyActionButtonRowTestIds.TRANSFER_BUTTON).click();
      await page.getByTestId(MoneyTransferSheetTestIds.SEND_EXTERNAL_ROW).click();
      await page.getByTestId(MoneySendToViewTestIds.CONTAINER).getByRole('textbox').fill(address);
      await page.getByTestId(MoneySendToViewTestIds.CONTINUE_BUTTON).click();
    },
    recipientScreen: page.getByTestId(MoneySendToViewTestIds.CONTAINER),
    rows: page.getByTestId(new RegExp(`^${MoneyActivityItemTestIds.ROW}`)),
  };
}
