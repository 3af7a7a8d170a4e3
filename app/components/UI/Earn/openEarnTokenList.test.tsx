import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { selectStablecoinLendingEnabledFlag } from '~/selectors/featureFlagController/earn';
import { renderFeature } from '~/test/renderFeature';
import { openEarnTokenList } from './openEarnTokenList';
import { EARN_SCREENS } from './routes';

it('opens the list of tokens to earn with each time, not only the first time', async () => {
  const { store } = await renderFeature({ screens: EARN_SCREENS }, testWallets.funded);
  // Before the flags have been fetched, the menu does not offer the list, and the list closes by itself.
  await expect.poll(() => selectStablecoinLendingEnabledFlag(store.getState())).toBe(true);
  const navigation = NavigationHolder.navigation!;
  const list = page.getByTestId('earn-token-list');
  for (let time = 0; time < 2; time++) {
    openEarnTokenList(navigation.navigate, store.getState());
    await expect.element(list).toBeVisible();
    navigation.goBack();
    await expect.element(list).not.toBeInTheDocument();
  }
});
