import { testWallets } from 'local-world/wallets';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { QUICK_BUY_SHEETS } from '~/components/UI/QuickBuy/routes';
import { QuickBuySelectorsIDs as QuickBuy } from '~/components/UI/QuickBuy/testIds';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { MARKET_INSIGHTS_SCREENS } from './routes';
import { MarketInsightsSelectorsIDs as ids } from './testIds';

it('lets a reader buy the token that the insights are about, unless it is restricted in some countries', async () => {
  await renderFeature({ screens: MARKET_INSIGHTS_SCREENS, sheets: QUICK_BUY_SHEETS }, testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  const params = { assetId: 'eip155:1/slip44:60', symbol: 'ETH' };
  NavigationHolder.navigation?.navigate(RouteNames.MARKET_INSIGHTS, { ...params, isRestricted: true });
  await expect.element(page.getByTestId(ids.DISCLAIMER_BUTTON)).toBeVisible();
  await expect.element(page.getByTestId(ids.BUY_BUTTON)).not.toBeInTheDocument();
  NavigationHolder.navigation?.navigate(RouteNames.MARKET_INSIGHTS, params);
  await page.getByTestId(ids.BUY_BUTTON).click();
  await expect.element(page.getByTestId(QuickBuy.CONFIRM)).toHaveTextContent('Enter an amount');
  expect(NavigationHolder.navigation?.getCurrentRoute()?.params).toMatchObject({
    target: { tokenSymbol: 'ETH', chain: 'eip155:1' },
    analyticsContext: { source: 'market_insights' },
  });
});
