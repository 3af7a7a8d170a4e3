/*
 * Gives flows the elements of the yield page and of the staking and pool sections, mostly as
 * locators that the flows read or press themselves. A locator searches the page anew at each use,
 * so these can be created before the sections are shown.
 */
import type { Page } from 'playwright-core';
import { VornMarketSelectorsIDs } from '~/components/UI/VornMarket/testIds';
import { VornPoolSelectorsIDs } from '~/components/UI/VornPool/testIds';
import { VornStakingSelectorsIDs } from '~/components/UI/VornStaking/testIds';
import { VornEarningsDetailTestIds, YieldViewTestIds } from '~/components/UI/VornYield/testIds';
import { strings } from '~/locales/i18n';

export function yieldScreen(page: Page) {
  const screen = page.getByTestId(YieldViewTestIds.CONTAINER);
  return {
    // The tab is found by its label, so strings must return the language that the app is showing.
    open: () => page.getByRole('tab', { name: strings('bottom_nav.yield') }).click(),
    total: screen.getByTestId(YieldViewTestIds.TOTAL_EARNINGS),
    category: (key: string) => screen.getByTestId(YieldViewTestIds.CATEGORY(key)),
    community: screen.getByTestId(YieldViewTestIds.PROMOTION_COMMUNITY),
    entries: page.locator(`[data-testid^="${VornEarningsDetailTestIds.ENTRY}"]`),
  };
}

/** The parts of the Ecosystem page about earning. */
export function earningSections(page: Page) {
  // Short names for two sets of ids. The locators below search the whole page, so the ids have to
  // be unique across the sections.
  const [staking, pool] = [VornStakingSelectorsIDs, VornPoolSelectorsIDs];
  return {
    staking: page.getByTestId(staking.SECTION),
    staked: page.getByTestId(staking.STAKED),
    stakeButton: page.getByTestId(staking.STAKE_BUTTON),
    stakeAmount: page.getByTestId(staking.AMOUNT),
    submitStake: page.getByTestId(staking.SUBMIT),
    pool: page.getByTestId(pool.SECTION),
    poolAmount: page.getByTestId(pool.AMOUNT),
    poolFee: page.getByTestId(pool.FEE),
    redeem: page.getByTestId(pool.REDEEM),
    withdraw: page.getByTestId(pool.WITHDRAW),
    poolMessage: page.getByTestId(pool.MESSAGE),
    community: page.getByTestId(VornMarketSelectorsIDs.COMMUNITY),
  };
}
