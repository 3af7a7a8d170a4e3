import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { renderFeature } from '~/test/renderFeature';
import { openEarnTokenList } from './openEarnTokenList';
import { EARN_SCREENS } from './routes';

it('opens the list of tokens to earn with each time, not only the first time', async () => {
  await renderFeature({ screens: EARN_SCREENS }, testWallets.funded);
  const navigation = NavigationHolder.navigation!;
  const list = page.getByTestId('earn-token-list');
  for (let time = 0; time < 2; time++) {
    openEarnTokenList(navigation.navigate, ReduxService.store.getState());
    await expect.element(list, { timeout: 30_000 }).toBeVisible();
    navigation.goBack();
    await expect.element(list, { timeout: 30_000 }).not.toBeInTheDocument();
  }
});
