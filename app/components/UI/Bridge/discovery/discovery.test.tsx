import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as Amount } from '~/components/UI/AmountEntry/testIds';
import { BRIDGE_NAVIGATORS } from '~/navigation/BridgeNavigator';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { press } from '~/test/gestures';
import { openPayingWallet } from '~/test/openPayingWallet';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { openSwaps } from '../index';
import { BridgeViewSelectorsIDs as View } from '../testIds';
import { BridgeTrendingTokensSectionTestIds as ids } from './testIds';

const PATIENT = { timeout: 40_000 };

it('suggests tokens while no amount is typed, and selects the pressed one as the token to buy', async () => {
  const { app } = await openPayingWallet({ screens: BRIDGE_NAVIGATORS });
  openSwaps(NavigationHolder.navigation!.navigate, app.store.getState(), {
    location: SwapBridgeNavigationLocation.MainView,
    sourcePage: 'MainView',
  });
  await expect.element(page.getByTestId(ids.SECTION), PATIENT).toBeVisible();
  const coin = page.getByTestId('swap-discovery-token-eip155:56/slip44:714');
  await coin.click(PATIENT);
  await expect.element(page.getByTestId(View.DEST_TOKEN)).toHaveTextContent('BNB');
  await press(Amount.key('1'));
  await expect.element(page.getByTestId(ids.SECTION)).not.toBeInTheDocument();
});
