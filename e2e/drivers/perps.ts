/*
 * Drives perps from its home through the market list to the page of one market: moving funds,
 * opening and reducing a position, adding margin and reading the history. Locators are returned
 * for a flow to check, while the methods press and type. Amounts are entered on a keypad, one
 * press per digit. A method expects the screen it starts from to be open already.
 */
import type { Page } from 'playwright-core';
import { AmountEntrySelectorsIDs } from '~/components/UI/AmountEntry/testIds';
import {
  getPerpsMarketRowTestId,
  PerpsClosePositionViewSelectorsIDs,
  PerpsHomeViewSelectorsIDs,
  PerpsMarketDetailsViewSelectorsIDs,
  PerpsMarketHeaderSelectorsIDs,
  PerpsMarketListViewSelectorsIDs,
  PerpsOrderSelectorsIDs,
  PerpsTPSLViewSelectorsIDs,
  PerpsTradeButtonsSelectorsIDs,
  PerpsTransactionsSelectorsIDs,
} from '~/components/UI/Perps/testIds';
import { strings } from '~/locales/i18n';

/** Scrolls first, because a press on a page that is still scrolling counts as a drag. */
async function pressInPage(page: Page, testId: string): Promise<void> {
  await page.getByTestId(testId).scrollIntoViewIfNeeded();
  // The second frame is requested inside the first, so the browser has drawn the scrolled page and
  // handled its scroll events before the press.
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
  await page.getByTestId(testId).click();
}

/** The home, list and market screens of perps. */
export const perpsScreens = (page: Page) => ({
  balance: page.getByTestId(PerpsHomeViewSelectorsIDs.BALANCE),
  toast: page.getByTestId('perps-websocket-health-toast'),
  async search(text: string): Promise<void> {
    await page.getByTestId(PerpsHomeViewSelectorsIDs.SEARCH_BUTTON).click();
    await page.getByTestId(PerpsMarketListViewSelectorsIDs.SEARCH_FIELD).fill(text);
  },
  // Playwright refuses to press a locator with several matches, so the last one in the page is
  // taken.
  row: (symbol: string) => page.getByTestId(getPerpsMarketRowTestId(symbol)).last(),
  price: page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.PRICE),
  oldPrice: page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.OLD_PRICE),
  star: page.getByTestId(PerpsMarketHeaderSelectorsIDs.FAVORITE_BUTTON),
  /** Types an amount such as "100" on the keypad and continues. */
  async enterAmount(digits: string): Promise<void> {
    // The string is walked character by character: "100" presses 1, 0 and 0. Each character
    // therefore needs a key of its own.
    for (const digit of digits) await page.getByTestId(AmountEntrySelectorsIDs.key(digit)).last().click();
    await page.getByTestId(AmountEntrySelectorsIDs.CONTINUE_BUTTON).last().click();
  },
  addFunds: () => page.getByTestId(PerpsHomeViewSelectorsIDs.ADD_FUNDS_BUTTON).click(),
  async withdrawAll(): Promise<void> {
    await page.getByTestId(PerpsHomeViewSelectorsIDs.WITHDRAW_BUTTON).click();
    const sheet = page.getByTestId(PerpsHomeViewSelectorsIDs.WITHDRAW_SHEET);
    // The key for 100 percent sets the amount, so no digits are typed.
    await sheet.getByTestId(AmountEntrySelectorsIDs.percent(100)).click();
    await page.getByTestId(`${PerpsHomeViewSelectorsIDs.WITHDRAW_SHEET}-confirm`).click();
  },
  /** Opens the withdrawal; the recipient is chosen beside the amount. */
  async beginWithdrawal(): Promise<void> {
    await page.getByTestId(PerpsHomeViewSelectorsIDs.WITHDRAW_BUTTON).click();
    await page.getByTestId(PerpsHomeViewSelectorsIDs.WITHDRAW_AS_BUTTON).click();
  },
  /** Opens a long position at the market price, with a take profit and a stop loss at a quarter of the margin. */
  async goLong(dollars: string): Promise<void> {
    await page.getByTestId(PerpsTradeButtonsSelectorsIDs.LONG).click();
    // Waits for a maximum that does not contain "$0", so that the amount is not typed before there
    // is something to spend. The filter matches part of the text: "$0.50" would keep it waiting
    // too.
    await page.getByTestId(PerpsOrderSelectorsIDs.MAX).filter({ hasNotText: '$0' }).waitFor();
    // Relies on "this", so goLong has to be called on the returned object and not passed on as a
    // bare function.
    await this.enterAmount(dollars);
    await page.getByTestId(PerpsOrderSelectorsIDs.EXITS).click();
    // Presses the preset ending in 25 for the take profit, then the one ending in -25 for the stop
    // loss.
    for (const percent of [25, -25]) await page.getByTestId(`${PerpsTPSLViewSelectorsIDs.PRESET}${percent}`).click();
    await page.getByTestId(PerpsTPSLViewSelectorsIDs.CONFIRM_BUTTON).click();
    await page.getByTestId(PerpsOrderSelectorsIDs.PLACE_BUTTON).click();
    // Returns only once the order screen is gone, so the next press cannot land on it.
    await page.getByTestId(PerpsOrderSelectorsIDs.CONTAINER).waitFor({ state: 'detached' });
  },
  /** Returns the title of every entry, newest first. Call it on the home of perps or on the history. */
  async readHistory(tab: 'trades' | 'money'): Promise<string[]> {
    const history = page.getByTestId(PerpsTransactionsSelectorsIDs.CONTAINER);
    // isVisible answers at once without waiting, so one of the two screens must be shown before
    // the call. When the history is already open, there is no link to press.
    if (!(await history.isVisible())) await page.getByText(strings('perps.home.see_all')).last().click();
    await page.getByTestId(`${PerpsTransactionsSelectorsIDs.TAB}${tab}`).click();
    const rows = history.getByTestId(new RegExp(`^${PerpsTransactionsSelectorsIDs.ROW}`));
    // allInnerTexts does not wait, so without this line a slow history would read as an empty one.
    // A history that is really empty ends in a timeout, not in [].
    await rows.first().waitFor();
    // The title is the first line of a row: "A\nB" gives "A".
    return (await rows.allInnerTexts()).map((text) => text.split('\n')[0] ?? '');
  },
  position: page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.POSITION),
  async addMargin(dollars: string): Promise<void> {
    const sheet = PerpsTradeButtonsSelectorsIDs.MARGIN_SHEET;
    await pressInPage(page, PerpsTradeButtonsSelectorsIDs.MARGIN);
    await page.getByTestId(`${sheet}-add`).click();
    // enterAmount does not fit here, because it ends with the continue button and this sheet has a
    // confirm button of its own.
    for (const digit of dollars) await page.getByTestId(AmountEntrySelectorsIDs.key(digit)).last().click();
    await page.getByTestId(`${sheet}-amount-confirm`).click();
  },
  async closeHalf(): Promise<void> {
    await pressInPage(page, PerpsTradeButtonsSelectorsIDs.MODIFY);
    await page.getByTestId(`${PerpsTradeButtonsSelectorsIDs.MODIFY_SHEET}-reduce`).click();
    // No share is entered, so the size that is closed is the one the view proposes when it opens.
    await page.getByTestId(PerpsClosePositionViewSelectorsIDs.CONFIRM_BUTTON).click();
  },
});
