import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { QUICK_BUY_SHEETS } from '~/components/UI/QuickBuy/routes';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { reactQueryService } from '~/core/ReactQueryService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { holdFinger } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { SocialLeaderboardDeveloperOptionsSection } from './developer';
import { hasSeenSocialLeaderboardOnboarding, noteSocialLeaderboardOnboardingSeen } from './frame/openTraders';
import { renewAnswers } from './frame/renewAnswers';
import { SOCIAL_TRADING_SCREENS, SOCIAL_TRADING_SHEETS } from './routes';
import {
  SocialLeaderboardDeveloperOptionsSectionSelectorsIDs as developer,
  TraderPositionViewSelectorsIDs as position,
  TraderProfileViewSelectorsIDs as profile,
  SocialTradersTabsViewSelectorsIDs as tabs,
  TopTradersViewSelectorsIDs as top,
} from './testIds';

const { SHEET, SOCIAL_LEADERBOARD } = RouteNames;
const control = controlWorld(worldUrl);
const currentRoute = () => NavigationHolder.navigation?.getCurrentRoute();
const readFollows = async () => {
  const books = (await control.run('social', 'readFollows', {})) as { following: string[] }[];
  return books.flatMap(({ following }) => following);
};

afterEach(() => control.setScenario('social', 'normal'));

async function openTraders() {
  const sheets = { ...SOCIAL_TRADING_SHEETS, ...QUICK_BUY_SHEETS };
  await renderFeature({ screens: SOCIAL_TRADING_SCREENS, sheets }, testWallets.funded);
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.VIEW);
}

it('follows a trader, whose next trade appears first in the feed with a button for exactly that token', async () => {
  await openTraders();
  await page
    .getByTestId(/^top-trader-/)
    .first()
    .click();
  const { traderId } = (currentRoute()?.params ?? {}) as { traderId: string };
  await page.getByTestId(profile.FOLLOW_BUTTON).click();
  await expect.element(page.getByTestId(profile.FOLLOW_BUTTON)).toHaveTextContent('Following');
  await expect.poll(readFollows).toEqual([traderId]);
  await expect.element(page.getByTestId(profile.PROFILE_HEADER)).toHaveTextContent('1 follower');
  // The wallet's notifications are off.
  await expect.element(page.getByTestId(profile.MUTE_CHIP)).toHaveTextContent('Alerts off');
  await page.getByTestId(profile.BACK_BUTTON).click();

  // A token with the same symbol exists on another chain.
  await control.run('social', 'trade', { trader: traderId, asset: 'baseEther', usd: 5000 });
  await page.getByTestId(`${tabs.TABS}-tab-1`).click();
  const newest = page.getByTestId(/^feed-item-position/).first();
  await expect.element(newest).toHaveTextContent('Bought ETH$5,000.00');
  await newest.getByTestId(/^feed-view-trade-card/).click();
  await expect.element(page.getByTestId(position.CONTAINER)).toHaveTextContent('Bought ETH');
  await page.getByTestId(position.BUY_BUTTON).click();
  await expect.poll(() => currentRoute()?.name).toBe(SHEET.QUICK_BUY);
  expect(currentRoute()?.params).toMatchObject({
    target: { chain: 'eip155:8453', tokenAddress: expect.stringMatching(/^0x0+$/) },
    analyticsContext: { source: 'trader_feed' },
  });
});

it('leads to the feed and back with a swipe', async () => {
  await openTraders();
  const [leaderboard, feed] = [page.getByTestId(top.LIST), page.getByTestId(tabs.FEED_PAGE)];
  await expect.element(leaderboard).toHaveTextContent('Follow');
  holdFinger(leaderboard.element(), -90)();
  await expect.element(feed).toBeVisible();
  await expect.element(leaderboard).not.toBeVisible();
  holdFinger(feed.element(), 90)();
  await expect.element(leaderboard).toBeVisible();
});

it('reports data that cannot be loaded, and continues when they can', async () => {
  await control.setScenario('social', 'wrong');
  await openTraders();
  const list = page.getByTestId(top.LIST);
  await expect.element(list).toHaveTextContent("can't be reached");
  await control.setScenario('social', 'normal');
  await list.getByText('Try again').click();
  await expect.element(list).toHaveTextContent('Follow');
  // If a refresh fails, the earlier data stay and are marked as outdated.
  await control.setScenario('social', 'wrong');
  await renewAnswers();
  await reactQueryService.queryClient.refetchQueries({ queryKey: ['SocialService:fetchLeaderboard'] });
  await expect.element(list).toHaveTextContent(/can't be reached.*Follow/);
  await control.setScenario('social', 'normal');
  await list.getByText('Try again').click();
  await expect.element(list).not.toHaveTextContent("can't be reached");
  // The wallet may not have asked for its feature flags yet.
  Engine.context.RemoteFeatureFlagController.setFlagOverride('aiSocialLeaderboardOnboardingEnabled', {
    enabled: true,
    minimumVersion: '0.0.0',
  });
  EngineService.flushState();
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.POSITION, { positionId: 'nobody-knows-it' });
  await expect.element(page.getByTestId(position.FALLBACK)).toBeVisible();
  await page.getByTestId(position.FALLBACK_PRIMARY_ACTION).click();
  // New users see the introduction first.
  await page.getByText('Skip').click();
  await expect.poll(() => currentRoute()?.name).toBe(SOCIAL_LEADERBOARD.VIEW);
});

it('resets the introduction for developers', async () => {
  await renderFeature({ home: SocialLeaderboardDeveloperOptionsSection }, testWallets.funded);
  noteSocialLeaderboardOnboardingSeen();
  expect(hasSeenSocialLeaderboardOnboarding()).toBe(true);
  await page.getByTestId(developer.RESET_ONBOARDING_BUTTON).click();
  await expect.poll(hasSeenSocialLeaderboardOnboarding).toBe(false);
});
