import type { Locator, Page } from 'playwright-core';
import {
  SendAmountSelectorsIDs as Amount,
  SendAssetSelectorsIDs as Asset,
  SendRecipientSelectorsIDs as Recipient,
  SendReviewSelectorsIDs as Review,
} from '~/screens/Send/testIds';

const read = async (locator: Locator) => (await locator.innerText()).replace(/\s+/g, ' ').trim();

export function sendAssetScreen(page: Page) {
  return {
    search: (text: string) => page.getByTestId(Asset.SEARCH_INPUT).fill(text),
    /** Chooses a token, on Ethereum unless another hex chain id is given. */
    async choose(symbol: string, chainId = '0x1'): Promise<void> {
      await page.getByTestId(Asset.SEARCH_INPUT).fill(symbol);
      await page.getByTestId(Asset.row(symbol, chainId)).click();
    },
  };
}

export function sendAmountScreen(page: Page) {
  const press = (testId: string) => page.getByTestId(testId).click();
  return {
    screen: page.getByTestId(Amount.CONTAINER),
    /** The button's label says what is wrong with the amount. */
    button: page.getByTestId(Amount.CONTINUE_BUTTON),
    /** "0.25 ETH". */
    readAmount: () => read(page.getByTestId(Amount.AMOUNT)),
    readOtherUnit: () => read(page.getByTestId(Amount.CURRENCY_TAG)),
    readBalance: () => read(page.getByTestId(Amount.BALANCE)),
    readNotice: () => read(page.getByTestId(Amount.NOTICE)),
    /** Presses a key for each character; "<" deletes. */
    async type(text: string): Promise<void> {
      for (const key of text) await press(Amount.key(key === '<' ? 'delete' : key));
    },
    /** 100 is everything. */
    takeShare: (percent: 25 | 50 | 75 | 100) => press(Amount.percent(percent)),
    switchUnit: () => press(Amount.CURRENCY_TAG),
    proceed: () => press(Amount.CONTINUE_BUTTON),
  };
}

export function sendRecipientScreen(page: Page) {
  const screen = page.getByTestId(Recipient.CONTAINER);
  const button = page.getByTestId(Recipient.REVIEW_BUTTON);
  return {
    screen,
    button,
    type: (text: string) => page.getByTestId(Recipient.ADDRESS_INPUT).fill(text),
    /** Opens the next screen by itself, unless there is a warning about the address. */
    paste: () => page.getByTestId(Recipient.PASTE_BUTTON).click(),
    scan: () => page.getByTestId(Recipient.SCAN_BUTTON).click(),
    /** Chooses a contact or one of the user's accounts, which opens the next screen. */
    choose: (name: string) => screen.getByTestId(Recipient.ROW).getByText(name, { exact: true }).click(),
    readError: () => read(page.getByTestId(Recipient.ERROR)),
    readWarning: () => read(page.getByTestId(Recipient.WARNING)),
    readFailure: () => read(page.getByTestId(Review.FAILURE)),
    review: () => button.click(),
  };
}

export function sendAlertSheet(page: Page) {
  const sheet = page.getByTestId(Review.ALERT_MODAL);
  return {
    read: () => read(sheet),
    /** Acknowledges the warning on the page that is shown. */
    acknowledge: () => page.getByTestId(Review.ACKNOWLEDGE_BUTTON).click(),
    async cancel(): Promise<void> {
      await page.getByTestId(Review.CANCEL_BUTTON).click();
      await sheet.waitFor({ state: 'detached' });
    },
  };
}
