/*
 * Checks that navigation keeps the user's place: from the home to a token in Explore and back to
 * the same scroll position, then through a deep link to another tab of Explore.
 */
import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { EXPLORE_BUTTON_TEST_ID, TrendingViewSelectorsIDs as Explore } from '~/components/UI/Explore/testIds';
import { TokenOverviewSelectorsIDs as Token } from '~/components/UI/TokenDetails/testIds';
import { homeScreen } from '../drivers/home';
import { linkSheet } from '../drivers/links';
import { setStage } from '../support/openApp';
import { openLink } from '../support/phone';

const PATIENT = { timeout: 45_000 };

it('leads from the home to a token of Explore and back to the same place, and a link to another tab', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(PATIENT.timeout);
  await page.getByTestId(EXPLORE_BUTTON_TEST_ID).click();
  await page.getByRole('tab', { name: 'Crypto' }).click();
  const column = page.getByTestId(Explore.EXPLORE_CRYPTO_SCROLL_VIEW);
  await column.getByTestId('explore-crypto_perps-carousel').scrollIntoViewIfNeeded();
  const row = column.getByTestId('trending-token-row-item-eip155:56/slip44:714');
  await row.scrollIntoViewIfNeeded();
  const readPlace = () => column.evaluate(({ scrollTop }) => scrollTop);
  // Read after both scrolls, since each of them can move the column.
  const place = await readPlace();
  // The filter makes the click wait until the row shows this price, which the token page then has
  // to show as well.
  await row.filter({ hasText: '$600.00' }).click();
  await page.getByTestId(Token.PRICE).filter({ hasText: '$600.00' }).waitFor();
  await page.goBack();
  // The list has to be back before its position is read. The comparison that follows is exact.
  await row.waitFor();
  expect(await readPlace()).toBe(place);

  await homeScreen(page).open();
  // Opened from the home, so reaching the sites tab depends on the link and not on the Explore
  // screen visited before.
  await openLink(page, 'vornel://trending?tab=sites');
  await linkSheet(page).follow();
  await page.getByTestId('site-row-harbor').waitFor();
});
