import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { beforeEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { SOCIAL_TRADING_SCREENS } from './routes';
import { SocialTradersTabsViewSelectorsIDs as tabs, TopTradersViewSelectorsIDs as top } from './testIds';

const { SOCIAL_LEADERBOARD } = RouteNames;
const SOON = { timeout: 30_000 };
const control = controlWorld(worldUrl);

beforeEach(() => page.viewport(412, 915));

it('walks', async () => {
  await renderFeature({ screens: SOCIAL_TRADING_SCREENS }, testWallets.funded);
  void control;
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.VIEW);
  await expect.element(page.getByTestId(top.LIST), SOON).toHaveTextContent('Follow');
  await new Promise((r) => setTimeout(r, 1500));
  await page.screenshot({ path: '/work/tmp/arch/pic/1.png' });
  await page.getByTestId(`${tabs.TABS}-tab-1`).click();
  await new Promise((r) => setTimeout(r, 3000));
  await page.screenshot({ path: '/work/tmp/arch/pic/2.png' });
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.PROFILE, { traderId: 'trader-02' });
  await new Promise((r) => setTimeout(r, 3000));
  await page.screenshot({ path: '/work/tmp/arch/pic/3.png' });
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.POSITION, { positionId: 'position-1' });
  await new Promise((r) => setTimeout(r, 5000));
  await page.screenshot({ path: '/work/tmp/arch/pic/4.png' });
  NavigationHolder.navigation?.navigate(SOCIAL_LEADERBOARD.ONBOARDING);
  await new Promise((r) => setTimeout(r, 2000));
  await page.screenshot({ path: '/work/tmp/arch/pic/5.png' });
}, 90_000);
