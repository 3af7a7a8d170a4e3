/*
 * Adds a token either by search or by contract address. The search path runs from search through a
 * click on a result to review, then confirm; the address path starts with typeAddress and ends
 * with a click on addButton. The confirmation is looked up on the whole page, outside the
 * container that the other steps use.
 */
import type { Page } from 'playwright-core';
import { ImportTokenViewSelectorsIDs as ids } from '~/components/UI/AddAsset/testIds';
import { HomepageMoreSelectorsIDs } from '~/components/UI/Homepage/testIds';
import { NETWORK_LIST_BOTTOM_SHEET } from '~/components/UI/Networks/testIds';

export function addTokenScreen(page: Page) {
  const screen = page.getByTestId(ids.CONTAINER);
  // The hidden tab stays mounted and has some of the same test ids.
  const shown = (testId: string) => screen.getByTestId(testId).filter({ visible: true });
  return {
    screen,
    openFromHome: () => page.getByTestId(HomepageMoreSelectorsIDs.IMPORT_TOKEN_BUTTON).click(),
    async chooseNetwork(name: string) {
      await shown(ids.NETWORK_BUTTON).click();
      // The exact match keeps a network whose name merely contains this one from being chosen.
      await page.getByTestId(NETWORK_LIST_BOTTOM_SHEET).getByText(name, { exact: true }).click();
    },
    search: (text: string) => shown(ids.SEARCH_BAR).fill(text),
    result: (text: string) => shown(ids.SEARCH_TOKEN_RESULT).filter({ hasText: text }),
    review: () => shown(ids.NEXT_BUTTON).click(),
    confirmation: page.getByTestId(ids.CONFIRM_CONTAINER),
    confirm: () => page.getByTestId(ids.CONFIRM_BUTTON).click(),
    async typeAddress(address: string) {
      await shown(ids.CUSTOM_TAB).click();
      await shown(ids.ADDRESS_INPUT).fill(address);
    },
    addressWarning: shown(ids.ADDRESS_WARNING),
    symbol: shown(ids.SYMBOL_INPUT),
    decimals: shown(ids.DECIMAL_INPUT),
    addButton: shown(ids.ADD_BUTTON),
  };
}
