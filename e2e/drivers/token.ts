/*
 * Drives the page of one token: its price, chart and action buttons, and the menu behind "more".
 * The page's own parts are looked up inside its container, the entries of the menu and the button
 * that copies the picture in the whole page. touchChart leaves the mouse button down, so
 * liftFinger has to follow before anything else is pressed.
 */
import type { Page } from 'playwright-core';
import { TokenOverviewSelectorsIDs as ids, MoreTokenActionsMenuTestIds } from '~/components/UI/TokenDetails/testIds';
import { strings } from '~/locales/i18n';

export function tokenScreen(page: Page) {
  const screen = page.getByTestId(ids.CONTAINER);
  const chart = screen.getByTestId(ids.CHART);
  const action = (key: 'quickBuy' | 'swap' | 'send' | 'more') => screen.getByTestId(`${ids.ACTION_BUTTON}${key}`);
  return {
    screen,
    chart,
    action,
    price: screen.getByTestId(ids.PRICE),
    change: screen.getByTestId(ids.PRICE_CHANGE),
    balance: screen.getByTestId(ids.BALANCE),
    choosePeriod: (period: string) => screen.getByTestId(`${ids.RANGE_BUTTON}${period}`).click(),
    /** Drags a finger from the middle of the chart to a share of its width, and leaves it there. */
    async touchChart(share: number) {
      // Hovering scrolls the chart into view and puts the pointer at its middle. The box is
      // measured afterwards, because scrolling changes its position.
      await chart.hover();
      const box = await chart.boundingBox();
      if (!box) throw new Error('The chart is not shown');
      await page.mouse.down();
      // The share runs from 0 to 1: on a chart that starts at 20 and is 300 wide, 0.5 ends at 170.
      // The steps send moves in between, as a real drag does.
      await page.mouse.move(box.x + box.width * share, box.y + box.height / 2, { steps: 8 });
    },
    liftFinger: () => page.mouse.up(),
    copyAddress: () => screen.getByTestId(ids.COPY_ADDRESS).click(),
    async copyPicture() {
      await screen.getByTestId(ids.SHARE_BUTTON).click();
      await page.getByRole('button', { name: strings('asset_overview.share.copy_picture') }).click();
    },
    /** The action is in the menu "More". */
    async receive() {
      await action('more').click();
      await page.getByTestId('more-actions-receive').click();
    },
    async hide() {
      await action('more').click();
      await page.getByTestId(MoreTokenActionsMenuTestIds.REMOVE_TOKEN).click();
      await page.getByTestId(MoreTokenActionsMenuTestIds.CONFIRM_REMOVAL).click();
    },
    back: () => screen.getByRole('button', { name: strings('controls.back'), exact: true }).click(),
  };
}
