import { judgedTokens } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { KestlyticsEvents } from '~/core/Analytics';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { backgroundTimer } from '~/platform/background-timer';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { eventTracker } from '~/util/analytics';
import { EXPLORE_TAB_INDEX } from '~/util/navigation/openExplore';
import { EXPLORE_SCREENS, ExploreHome } from './routes';
import { TrendingViewSelectorsIDs as ids } from './testIds';

const SOON = { timeout: 40_000 };
const control = controlWorld(worldUrl);
const { TRENDING_FEED, TRENDING_VIEW } = RouteNames;
/** The services that the first tab asks. */
const NOW = { digest: '/trends', tokens: '/trending', polymarket: '/events/keyset' };

afterEach(async () => {
  vi.restoreAllMocks();
  for (const service of ['tokens', 'sites', ...Object.keys(NOW)]) await control.setScenario(service, 'normal');
});

const results = page.getByTestId(ids.TRENDING_SEARCH_RESULTS_LIST);
const foundRow = ({ address }: { address: string }) =>
  results.getByTestId(`trending-token-row-item-eip155:1/erc20:${address.toLowerCase()}`);
const tab = (name: string) => page.getByRole('tab', { name, exact: true });

async function openExplore(params?: object) {
  const screens = {
    ...EXPLORE_SCREENS,
    ...TOKEN_DETAILS_SCREENS,
    [TRENDING_VIEW]: { getComponent: () => ExploreHome },
  };
  const { store } = await renderFeature({ screens });
  // Predictions appear with the feature flags, and a tab that was empty until then renders anew.
  await expect.poll(() => selectPredictEnabledFlag(store.getState()), SOON).toBe(true);
  NavigationHolder.navigation?.navigate(TRENDING_VIEW, params as never);
}

it('searches for the last text typed, shows prices in the results, and keeps the results on the way back', async () => {
  await openExplore();
  await page.getByTestId(ids.EXPLORE_VIEW_SEARCH_BUTTON).click(SOON);
  const field = page.getByTestId(ids.EXPLORE_VIEW_SEARCH_TEXT_INPUT);
  await expect.element(foundRow(judgedTokens.energy), SOON).toBeVisible();
  await control.setScenario('tokens', 'slow');
  await field.fill('norvik');
  await new Promise((resolve) => setTimeout(resolve, 400));
  await field.fill('halden');
  await expect.element(foundRow(judgedTokens.robotics), SOON).toHaveTextContent('$184.20');
  expect(foundRow(judgedTokens.energy).query()).toBeNull();
  await control.setScenario('tokens', 'normal');

  await foundRow(judgedTokens.robotics).click();
  await expect.element(page.getByTestId('token-overview-price'), SOON).toHaveTextContent('$184.20');
  NavigationHolder.navigation?.goBack();
  await expect.element(field).toHaveValue('halden');
  await expect.element(foundRow(judgedTokens.robotics)).toBeVisible();
});

it('does not say that there is no such token when the search has failed', async () => {
  await openExplore();
  await page.getByTestId(ids.EXPLORE_VIEW_SEARCH_BUTTON).click(SOON);
  await expect.element(foundRow(judgedTokens.energy), SOON).toBeVisible();
  await control.setScenario('tokens', 'down');
  await page.getByTestId(ids.EXPLORE_VIEW_SEARCH_TEXT_INPUT).fill('halden');
  await expect.element(results, SOON).toHaveTextContent("This couldn't be loaded.");
});

it('reports once where a tab was opened from, also when it was already shown', async () => {
  const track = vi.spyOn(eventTracker, 'track');
  const listSwitches = () =>
    track.mock.calls
      .filter(([event]) => event === KestlyticsEvents.EXPLORE_INTERACTED)
      .map(([, { tab_name, previous_tab, source } = {}]) => [tab_name, previous_tab, source]);
  const linkTo = (initialTab: unknown) => ({ screen: TRENDING_FEED, params: { initialTab, source: 'deeplink' } });
  await openExplore(linkTo(EXPLORE_TAB_INDEX.sites));
  await expect.element(tab('Sites'), SOON).toHaveAttribute('aria-selected', 'true');
  await tab('RWAs').click();
  NavigationHolder.navigation?.navigate(TRENDING_VIEW, linkTo(EXPLORE_TAB_INDEX.rwas) as never);
  await expect.poll(listSwitches).toHaveLength(3);
  NavigationHolder.navigation?.navigate(TRENDING_VIEW, linkTo('3') as never);
  await tab('Now').click();
  expect(listSwitches()).toEqual([
    ['Sites', 'Now', 'deeplink'],
    ['RWAs', 'Sites', undefined],
    ['RWAs', 'RWAs', 'deeplink'],
    ['Now', 'RWAs', undefined],
  ]);
});

it('lists only web pages, and keeps other sections when a service is down', async () => {
  await control.setScenario('sites', 'hostile');
  await control.setScenario('tokens', 'down');
  await openExplore({ screen: TRENDING_FEED, params: { initialTab: EXPLORE_TAB_INDEX.sites } });
  await expect.element(page.getByTestId('site-row-harbor'), SOON).toBeVisible();
  await expect.element(page.getByTestId('site-row-plain')).toBeVisible();
  for (const id of ['script', 'connect', 'nameless']) expect(page.getByTestId(`site-row-${id}`).query()).toBeNull();
  await tab('Macro').click();
  await expect.element(page.getByTestId('perps-market-row-xyz:TSLA'), SOON).toBeVisible();
});

it('keeps the filters of the full list, and searches only what they let through', async () => {
  await openExplore();
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.TRENDING_TOKENS_FULL_VIEW);
  const monad = page.getByTestId('trending-token-row-item-eip155:143/slip44:268435779');
  await expect.element(monad, SOON).toBeVisible();
  await page.getByTestId(ids.ALL_NETWORKS_BUTTON).click();
  await page.getByTestId('trending-option-eip155:56').click();
  const bnb = page.getByTestId('trending-token-row-item-eip155:56/slip44:714');
  await expect.element(bnb, SOON).toHaveTextContent('$600.00');
  await expect.element(monad).not.toBeInTheDocument();
  await bnb.click();
  NavigationHolder.navigation?.goBack();
  await expect.element(page.getByTestId(ids.ALL_NETWORKS_BUTTON)).toHaveTextContent(/BNB/);
});

it('reads each feed of a tab once on a retry', async () => {
  for (const service of Object.keys(NOW)) await control.setScenario(service, 'down');
  await openExplore();
  const tryAgain = page.getByTestId(ids.EXPLORE_NOW_SCROLL_VIEW).getByRole('button', { name: 'Try again' });
  await expect.element(tryAgain, SOON).toBeVisible();
  for (const service of Object.keys(NOW)) {
    await control.setScenario(service, 'normal');
    await control.forgetRequests(service);
  }
  await tryAgain.click();
  const countRequests = () =>
    Promise.all(
      Object.entries(NOW).map(async ([service, part]) => {
        const requests = await control.readRequests(service);
        // A card may request more of its series by itself.
        return requests.filter(({ path, query }) => path?.endsWith(part) && !query?.series_id).length;
      }),
    );
  await expect.poll(countRequests, SOON).toEqual([1, 1, 1]);
  await expect.element(page.getByTestId('explore-section-stocks'), SOON).toHaveTextContent(/Norvik Energy/);
  expect(await countRequests()).toEqual([1, 1, 1]);
});

it('subscribes to live prices only while a tab that shows them is open', async () => {
  const countSubscriptions = () => control.run('hyperliquid', 'countSubscriptions', {});
  // Shortens the delay after which an unused subscription ends.
  const { start } = backgroundTimer;
  vi.spyOn(backgroundTimer, 'start').mockImplementation((_graceMs, callback) => start(200, callback));
  await openExplore({ screen: TRENDING_FEED, params: { initialTab: EXPLORE_TAB_INDEX.crypto } });
  await expect.poll(countSubscriptions, SOON).toBeGreaterThan(0);
  await tab('Sites').click();
  await expect.poll(countSubscriptions, SOON).toBe(0);
  await tab('Macro').click();
  await expect.poll(countSubscriptions, SOON).toBeGreaterThan(0);
  NavigationHolder.navigation?.navigate(RouteNames.HOME_TABS, undefined, { pop: true });
  await expect.poll(countSubscriptions, SOON).toBe(0);
});
