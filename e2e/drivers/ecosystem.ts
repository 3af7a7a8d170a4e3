/*
 * Opens the ecosystem tab and exposes its amounts, buttons and lists as locators, so that a test
 * can fill, click or check them itself. Apart from the tab and the announcement, lookups stay
 * inside the ecosystem screen.
 */
import type { Page } from 'playwright-core';
import { VornAnnouncementsSelectorsIDs } from '~/components/UI/VornAnnouncements/testIds';
import { EcosystemSelectorsIDs, VornCommerceSelectorsIDs as IDs } from '~/components/UI/VornCommerce/testIds';
import { strings } from '~/locales/i18n';

export function ecosystemScreen(page: Page) {
  const screen = page.getByTestId(EcosystemSelectorsIDs.SCREEN);
  const get = (testId: string) => screen.getByTestId(testId);
  return {
    screen,
    open: () => page.getByRole('tab', { name: strings('bottom_nav.ecosystem') }).click(),
    /** Goes through all pages of the announcement. */
    async closeNews(): Promise<void> {
      const next = page.getByTestId(VornAnnouncementsSelectorsIDs.NEXT);
      // isVisible does not wait, so without this the loop could end before the announcement has
      // appeared.
      await next.waitFor();
      while (await next.isVisible()) {
        // The button can vanish between the check and the click. The failed click is ignored, and
        // the next check ends the loop.
        await next.click().catch(() => undefined);
        // Gives the page time to change before the button is looked for again.
        await page.waitForTimeout(400);
      }
    },
    held: get(EcosystemSelectorsIDs.HELD),
    orderAmount: get(IDs.ORDER_AMOUNT),
    orderButton: get(IDs.ORDER_BUTTON),
    cancelOrder: get(IDs.ORDER_CANCEL),
    next: get(IDs.ORDER_NEXT),
    positions: get(EcosystemSelectorsIDs.POSITIONS),
    position: screen.locator(`[data-testid^="${EcosystemSelectorsIDs.POSITIONS}-"]`).first(),
    releaseAmount: get(IDs.RELEASE_AMOUNT),
    releaseButton: get(IDs.RELEASE_BUTTON),
    points: get(EcosystemSelectorsIDs.POINTS),
    claimAmount: get(IDs.CLAIM_AMOUNT),
    claimButton: get(IDs.CLAIM_BUTTON),
    redeem: get(EcosystemSelectorsIDs.REDEEM),
    redemptionAmount: get(IDs.REDEMPTION_AMOUNT),
    redemptionButton: get(IDs.REDEMPTION_BUTTON),
    redemptionNext: get(IDs.REDEMPTION_NEXT),
  };
}
