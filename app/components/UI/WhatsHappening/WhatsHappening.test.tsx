import { focusManager } from '@tanstack/react-query';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { ScrollView } from 'react-native';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { MARKET_INSIGHTS_SCREENS, MARKET_INSIGHTS_SHEETS } from '~/components/UI/MarketInsights/routes';
import { MarketInsightsSelectorsIDs as insights } from '~/components/UI/MarketInsights/testIds';
import { Engine } from '~/core/Engine';
import { reactQueryService } from '~/core/ReactQueryService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { WHATS_HAPPENING_SCREENS } from './routes';
import { WhatsHappeningSelectorsIDs as ids } from './testIds';
import { WHATS_HAPPENING_QUERY_KEY } from './useWhatsHappening';
import { WhatsHappeningFeed } from './WhatsHappeningFeed';

const control = controlWorld(worldUrl);
const currentRoute = () => NavigationHolder.navigation?.getCurrentRoute();

afterEach(() => control.setScenario('digest', 'normal'));

function openNews() {
  const screens = { ...WHATS_HAPPENING_SCREENS, ...MARKET_INSIGHTS_SCREENS };
  const home = () => (
    <ScrollView>
      <WhatsHappeningFeed source="explore" />
    </ScrollView>
  );
  return renderFeature({ screens, sheets: MARKET_INSIGHTS_SHEETS, home }, testWallets.funded);
}

it('opens the full story from a card, and from there its asset and the explanation of AI texts', async () => {
  await openNews();
  const card = page.getByTestId(ids.CARD('miners-sell'));
  await expect.element(card).toHaveTextContent(/Bearish5 hours ago/);
  await card.click();
  await expect.poll(() => currentRoute()?.params).toMatchObject({ source: 'explore', initialIndex: 1 });
  const detail = page.getByTestId(ids.DETAIL);
  await expect.element(detail).toHaveTextContent('Less of it is for sale on exchanges.');
  await detail.getByTestId(ids.AI_GENERATED_LABEL).click();
  await page.getByRole('button', { name: 'I understand' }).click();
  await expect.poll(() => currentRoute()?.name).toBe(RouteNames.WHATS_HAPPENING_DETAIL);
  await detail.getByTestId(ids.ASSET('ETH')).first().click();
  await expect
    .poll(() => currentRoute())
    .toMatchObject({
      name: 'AssetStackFlow',
      params: { chainId: '0x1', symbol: 'ETH' },
    });
});

/** Makes the shown news old, while the service has a newer story. */
async function publishNews() {
  await openNews();
  await expect.element(page.getByTestId(ids.CARD('miners-sell'))).toBeVisible();
  const { AiDigestController } = Engine.context;
  const items = await AiDigestController.fetchTrends();
  const newer = items.slice(0, 1).map((item) => ({ ...item, id: 'newer', title: 'Just in' }));
  vi.spyOn(AiDigestController, 'fetchTrends').mockResolvedValue([...newer, ...items]);
  reactQueryService.queryClient.setQueryData(WHATS_HAPPENING_QUERY_KEY, items, { updatedAt: 1 });
}

it('shows newer stories when the user comes back to the open home', async () => {
  await publishNews();
  focusManager.setFocused(false);
  focusManager.setFocused(true);
  await expect.element(page.getByTestId(ids.CARD('newer'))).toBeVisible();
});

it('stays at the pressed story when newer ones arrive', async () => {
  await publishNews();
  await page.getByTestId(ids.CARD('miners-sell')).click();
  const detail = page.getByTestId(ids.DETAIL);
  await expect.element(detail).toHaveTextContent('Just in');
  const topOf = (title: string) => detail.getByRole('heading', { name: title }).element().getBoundingClientRect().top;
  await expect.poll(() => topOf('Miners sell more bitcoin than they make')).toBeLessThan(200);
});

it('says that the news cannot be loaded, and loads them on a retry', async () => {
  await control.setScenario('digest', 'wrong');
  await openNews();
  await expect.element(page.getByText("The news can't be loaded right now.")).toBeVisible();
  await control.setScenario('digest', 'normal');
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.element(page.getByTestId(ids.CARD('ether-staked'))).toBeVisible();
});

it('shows the report about a market, without posts whose links lead into the wallet', async () => {
  await control.setScenario('digest', 'hostile');
  await openNews();
  NavigationHolder.navigation?.navigate(RouteNames.MARKET_INSIGHTS, { assetId: 'eip155:1/slip44:60', symbol: 'ETH' });
  const view = page.getByTestId(insights.VIEW);
  await expect.element(view).toHaveTextContent('Ether holds its gains of this week');
  await expect.element(view).toHaveTextContent('Written by AI, 40 minutes ago');
  expect(view.getByTestId(/^market-insights-post/).query()).toBeNull();
  await control.setScenario('digest', 'normal');
  NavigationHolder.navigation?.navigate(RouteNames.MARKET_INSIGHTS, { assetId: 'eip155:1/erc20:0x1', symbol: 'X' });
  await expect.element(page.getByText('Nobody has written about this market yet.')).toBeVisible();
});
