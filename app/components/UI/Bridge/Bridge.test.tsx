import { stablecoins } from 'local-world/addresses';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as Amount } from '~/components/UI/AmountEntry/testIds';
import { Engine } from '~/core/Engine';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { press } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { openSwaps, type SwapEntry } from './index';
import { PostTradeBottomSheetTestIds as PostTrade, BridgeViewSelectorsIDs as View } from './testIds';

const PATIENT = { timeout: 30_000 };

/** A wallet whose selected account has coins and tokens, at the swap screen. */
async function openSwapScreen(entry: Partial<SwapEntry> = {}) {
  await page.viewport(412, 915);
  const { app, ...paying } = await openPayingWallet({ screens: BRIDGE_NAVIGATORS });
  const { AccountsController } = Engine.context;
  AccountsController.setSelectedAccount(AccountsController.getAccountByAddress(paying.from)!.id);
  openSwaps(NavigationHolder.navigation!.navigate, app.store.getState(), {
    location: SwapBridgeNavigationLocation.MainView,
    sourcePage: 'MainView',
    ...entry,
  });
  return { ...paying, store: app.store };
}

async function typeAmount(text: string): Promise<void> {
  for (const key of text) await press(Amount.key(key));
}

const confirmButton = () => page.getByTestId(View.CONFIRM_BUTTON);

/** Waits for a quote, looks at it, and gives the trade. */
async function review(): Promise<void> {
  await expect.element(confirmButton(), PATIENT).toHaveTextContent('Review');
  await confirmButton().click();
  await expect.element(confirmButton(), PATIENT).toBeEnabled();
}

it('swaps a coin for a token that the wallet has never held', async () => {
  const { from, readTokenBalance } = await openSwapScreen();
  await typeAmount('1');
  await review();
  await confirmButton().click();
  await expect.element(page.getByTestId(PostTrade.VIEW_ACTIVITY_BUTTON), PATIENT).toBeVisible();
  expect(await readTokenBalance(stablecoins.usdc.address, from)).toBeGreaterThan(0n);
}, 90_000);
