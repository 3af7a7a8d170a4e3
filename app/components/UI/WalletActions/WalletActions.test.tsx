/*
 * Runs both wallet action sheets in a browser with a funded test wallet. The tests navigate
 * through NavigationHolder, as openAction does, and read the current route to see what a press has
 * opened.
 */
import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { Empty } from '~/test/renderScreen';
import { WALLET_ACTIONS_SHEETS } from './routes';
import { WalletActionsBottomSheetSelectorsIDs as ids, TradeWalletActionsTestIds as trade } from './testIds';

const { MODAL, SHEET } = RouteNames;
const currentRoute = () => NavigationHolder.navigation?.getCurrentRoute();

it('closes before it opens the chosen action', async () => {
  // This screen opens above the tabs, in another navigator than the sheet.
  const screens = { StakeModals: { getComponent: () => Empty } };
  // Without a StakeModals screen the Earn action would have no route to arrive at, so an empty one
  // takes its place.
  await renderFeature({ sheets: WALLET_ACTIONS_SHEETS, screens }, testWallets.funded);
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.WALLET_ACTIONS });
  await expect.element(page.getByTestId(ids.RECEIVE_BUTTON)).toBeVisible();
  await page.getByTestId(ids.EARN_BUTTON).click();
  // Polls, because the route changes only after the sheet has finished closing.
  await expect
    .poll(() => currentRoute()?.params)
    .toMatchObject({
      params: {
        tokenFilter: { includeNativeTokens: true, includeStakingTokens: false, includeReceiptTokens: false },
        onItemPressScreen: 'DEPOSIT',
      },
    });
});

it('keeps the button visible that opened the trade menu, and closes on a press outside', async () => {
  await renderFeature({ sheets: WALLET_ACTIONS_SHEETS }, testWallets.funded);
  // Stands for the button: centred in a window 412 wide, 35 above the bottom edge of one 915 high.
  const hole = { circleX: 206, circleY: 880, circleSize: 60 };
  NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.TRADE_WALLET_ACTIONS, params: hole });
  const menu = page.getByTestId(trade.CONTAINER);
  await expect.element(menu.getByTestId(ids.SWAP_BUTTON)).toBeVisible();
  // Send has no isTrade flag, so its absence shows that the menu filters the actions.
  expect(menu.getByTestId(ids.SEND_BUTTON).query()).toBeNull();
  // The outer rectangle fills the window; the arcs have radius 30 and run between 206 - 30 and 206
  // + 30.
  expect(menu.element().querySelector('path')?.getAttribute('d')).toBe(
    'M0 0H412V915H0ZM176 880A30 30 0 1 0 236 880A30 30 0 1 0 176 880Z',
  );
  // A point near the top left corner, well away from the panel, which sits just above the button.
  await page.getByTestId(trade.BACKDROP).click({ position: { x: 20, y: 60 } });
  await expect.element(menu).not.toBeInTheDocument();
});
