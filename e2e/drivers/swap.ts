import type { Page } from 'playwright-core';
import { AmountEntrySelectorsIDs as Amount } from '~/components/UI/AmountEntry/testIds';
import {
  PostTradeBottomSheetTestIds as PostTrade,
  BridgeTokenSelectorSelectorsIDs as Selector,
  BridgeViewSelectorsIDs as View,
} from '~/components/UI/Bridge/testIds';
import { QuickBuySelectorsIDs as Quick } from '~/components/UI/QuickBuy/testIds';
import { strings } from '~/locales/i18n';

export function swapScreen(page: Page) {
  const button = page.getByTestId(View.CONFIRM_BUTTON);
  return {
    /** The button's label says why the trade cannot be sent. */
    button,
    /** Presses a key for each character. */
    async type(text: string): Promise<void> {
      for (const key of text) await page.getByTestId(Amount.key(key)).click();
    },
    /** Chooses the received token by its address. The chain id is hex. */
    async receive({ address, symbol, chainId }: { address: string; symbol: string; chainId: string }): Promise<void> {
      await page.getByTestId(View.DEST_TOKEN).click();
      await page.getByTestId(Selector.SEARCH_INPUT).fill(address);
      await page.getByTestId(Selector.token(symbol, chainId)).click();
    },
    /** Waits for a quote, and returns the minimum that it guarantees. */
    async review(): Promise<number> {
      await button.getByText(strings('bridge.review')).click();
      return Number((await page.getByTestId(View.MINIMUM_RECEIVED).innerText()).replace(/[^\d.]/g, ''));
    },
    back: () =>
      page
        .getByRole('button', { name: strings('controls.back'), exact: true })
        .last()
        .click(),
  };
}

/** The sheet that follows a submitted trade. */
export function postTradeSheet(page: Page) {
  const close = page.getByTestId(PostTrade.CLOSE_BUTTON);
  return {
    waitFor: (text: string) => page.getByText(text, { exact: true }).waitFor(),
    async close(): Promise<void> {
      await close.click();
      await close.waitFor({ state: 'detached' });
    },
  };
}

export function quickBuySheet(page: Page) {
  return {
    button: page.getByTestId(Quick.CONFIRM),
    take: (index: number) => page.getByTestId(Quick.quickAmount(index)).click(),
    sell: () => page.getByTestId(`${Quick.MODE}-sell`).click(),
    close: () => page.getByTestId(Quick.CLOSE).click(),
  };
}
