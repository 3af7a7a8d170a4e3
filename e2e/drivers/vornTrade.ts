/*
 * Drives the trade screen: an amount is typed, the result and message are read, and the direction
 * can be turned. Apart from the tab that opens it, everything is looked up inside the screen,
 * including the redemption and the failure notice.
 */
import type { Page } from 'playwright-core';
import { VornCommerceSelectorsIDs } from '~/components/UI/VornCommerce/testIds';
import { VornProgrammeSelectorsIDs } from '~/components/UI/VornProgramme/testIds';
import { VornTradeSelectorsIDs as IDs } from '~/components/UI/VornTrade/testIds';
import { strings } from '~/locales/i18n';

export function vornTradeScreen(page: Page) {
  const screen = page.getByTestId(IDs.SCREEN);
  return {
    screen,
    open: () => page.getByRole('tab', { name: strings('bottom_nav.swap') }).click(),
    // Filling replaces the earlier text, so a second amount needs no clearing first.
    type: (amount: string) => screen.getByTestId(IDs.AMOUNT).fill(amount),
    received: screen.getByTestId(IDs.RECEIVED),
    message: screen.getByTestId(IDs.MESSAGE),
    submit: screen.getByTestId(IDs.SUBMIT),
    turn: () => screen.getByTestId(IDs.DIRECTION).click(),
    redemptionAmount: screen.getByTestId(VornCommerceSelectorsIDs.REDEMPTION_AMOUNT),
    redemptionButton: screen.getByTestId(VornCommerceSelectorsIDs.REDEMPTION_BUTTON),
    failure: screen.getByTestId(VornProgrammeSelectorsIDs.FAILED),
  };
}
