import type { Page } from 'playwright-core';
import {
  getPerpsMarketRowTestId,
  PerpsHomeViewSelectorsIDs,
  PerpsMarketDetailsViewSelectorsIDs,
  PerpsMarketHeaderSelectorsIDs,
  PerpsMarketListViewSelectorsIDs,
} from '~/components/UI/Perps/testIds';

/** The home, list and market screens of perps. */
export const perpsScreens = (page: Page) => ({
  balance: page.getByTestId(PerpsHomeViewSelectorsIDs.BALANCE),
  toast: page.getByTestId('perps-websocket-health-toast'),
  async search(text: string): Promise<void> {
    await page.getByTestId(PerpsHomeViewSelectorsIDs.SEARCH_BUTTON).click();
    await page.getByTestId(PerpsMarketListViewSelectorsIDs.SEARCH_FIELD).fill(text);
  },
  row: (symbol: string) => page.getByTestId(getPerpsMarketRowTestId(symbol)).last(),
  price: page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.PRICE),
  oldPrice: page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.OLD_PRICE),
  star: page.getByTestId(PerpsMarketHeaderSelectorsIDs.FAVORITE_BUTTON),
});
