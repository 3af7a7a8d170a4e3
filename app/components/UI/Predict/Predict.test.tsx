import type { PredictMarketRecord } from '@nembra/predict-controller';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPredictEnabledFlag } from '~/selectors/featureFlagController/predict';
import { holdFinger } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { ClipboardHelper } from '~/util/clipboard';
import type { ScreenTable } from '~/util/navigation/createStack';
import { type PredictBuySheetParams, PreviewSheetContext } from './entry/previewSheet';
import { resolveActiveVenue, selectPredictConfig } from './frame/lanes';
import { predictLink } from './frame/links';
import { PredictRoot } from './frame/PredictRoot';
import { PredictEventScreenTestIds, PredictFeedScreenTestIds, PredictHomeTestIds } from './next/testIds';
import { PREDICT_SCREENS } from './routes';
import {
  PredictFeedViewSelectorsIDs,
  PredictHomeSelectorsIDs,
  PredictMarketDetailsSelectorsIDs,
  PredictSearchSelectorsIDs,
} from './testIds';

const { HOME_TABS, PREDICT } = RouteNames;
const control = controlWorld(worldUrl);
const inBrowser = (testId: string) => page.getByTestId(testId).last();
const open = (screen: string, params?: object) =>
  NavigationHolder.navigation?.navigate(PREDICT.ROOT, { screen, params });

/** Leaves the feature, and checks that no subscription remains. */
async function leave() {
  const countSubscriptions = () => {
    const status = Engine.context.PredictController.getConnectionStatus();
    const { cryptoPriceSubscriptionCount, gameSubscriptionCount, priceSubscriptionCount } = status;
    return cryptoPriceSubscriptionCount + gameSubscriptionCount + priceSubscriptionCount;
  };
  expect(countSubscriptions()).toBeGreaterThan(0);
  NavigationHolder.navigation?.navigate(HOME_TABS, undefined, { pop: true });
  await expect.poll(countSubscriptions).toBe(0);
}

/** Waits for a subscription: updates are only sent to clients that are already connected. */
const untilHeard = (line: 'sportsConnected' | 'marketConnected' | 'rtdsConnected') =>
  expect.poll(() => Engine.context.PredictController.getConnectionStatus()[line]).toBe(true);

/** The time of the simulated venue, which may differ from the phone's clock. */
async function readVenueTime(): Promise<number> {
  const query = 'symbol=BTC&eventStartTime=2026-01-01T00:00:00Z';
  const { timestamp } = await (await fetch(`${worldUrl}/polymarket/crypto-price?${query}`)).json();
  return timestamp;
}

afterEach(() => control.setScenario('polymarket', 'normal'));

it('updates the score and the prices of a game on its card and on its own screen', async () => {
  const { store } = await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  await expect.poll(() => selectPredictEnabledFlag(store.getState())).toBe(true);
  open(PREDICT.MARKET_LIST);
  const card = 'predict-home-live-now-card-30001';
  await expect.element(inBrowser(`${card}-home`)).toHaveTextContent('17');
  await untilHeard('sportsConnected');
  await control.run('polymarket', 'setGame', { event: '30001', score: '14-24', elapsed: '05:00' });
  await expect.element(inBrowser(`${card}-home`)).toHaveTextContent('24');

  await inBrowser(`${card}-open`).click();
  await expect.element(inBrowser('game-scoreboard-home-score')).toHaveTextContent('24');
  await expect.element(inBrowser('game-scoreboard-status')).toHaveTextContent('05:00');
  const { outcomes } = await Engine.context.PredictController.getMarket({ marketId: '30001' });
  const { tokens } = outcomes.find(({ sportsMarketType }) => sportsMarketType === 'moneyline')!;
  await untilHeard('marketConnected');
  await control.run('polymarket', 'setPrice', { market: tokens[0]!.id, price: 0.31 });
  await expect.element(page.getByText('KC 32¢').last()).toBeVisible();
  await expect.element(inBrowser(`predict-chart-legend-${tokens[0]!.id}`)).toHaveTextContent('KC31%');
  // This screen has opened a connection of its own, which sends no updates of games that have already ended.
  await untilHeard('sportsConnected');
  await control.run('polymarket', 'setGame', { event: '30001', score: '14-24', period: 'VFT', ended: true });
  await expect.element(inBrowser('game-scoreboard-status')).toHaveTextContent('Final');

  await leave();
});

it('shows an event as a game once the flags have arrived', async () => {
  await control.setScenario('flags', 'empty');
  try {
    await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
    open(PREDICT.MARKET_DETAILS, { marketId: '30001' });
    await expect.element(inBrowser('predict-details-chart')).toBeVisible();
    await control.setScenario('flags', 'normal');
    await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
    await expect.element(inBrowser('game-scoreboard')).toBeVisible();
  } finally {
    await control.setScenario('flags', 'normal');
  }
});

it('follows a coin through its periods, and shares a link that leads back to the market', async () => {
  const { store } = await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  await expect.poll(() => selectPredictEnabledFlag(store.getState())).toBe(true);
  const QUARTER_MS = 15 * 60_000;
  // Wait if a period is about to end, which would disturb the test.
  await expect
    .poll(async () => QUARTER_MS - ((await readVenueTime()) % QUARTER_MS), { timeout: 60_000 })
    .toBeGreaterThan(45_000);
  const now = Math.floor((await readVenueTime()) / QUARTER_MS) * QUARTER_MS;
  const [live, next] = await Engine.context.PredictController.getMarketSeries({
    seriesId: '10192',
    endDateMin: new Date(now + QUARTER_MS).toISOString(),
    endDateMax: new Date(now + 2 * QUARTER_MS).toISOString(),
  });
  open(PREDICT.MARKET_DETAILS, { marketId: live!.id });
  const price = inBrowser('predict-up-down-price');
  await untilHeard('rtdsConnected');
  await control.run('polymarket', 'setCoinPrice', { symbol: 'BTC', dollars: 71_234.5 });
  await expect.element(price).toHaveTextContent('▲ $71,234.50');
  await control.run('polymarket', 'setCoinPrice', { symbol: 'BTC', dollars: 41_234.5 });
  await expect.element(price).toHaveTextContent('▼ $41,234.50');

  await inBrowser(`predict-time-slot-${next!.id}`).click();
  await expect.element(inBrowser('predict-up-down-target')).toHaveTextContent('Set at');
  await inBrowser(PredictMarketDetailsSelectorsIDs.SHARE_BUTTON).click();
  await expect.poll(() => ClipboardHelper.getString()).toMatch(/^https:\/\/.+\/predict\?market=\d+$/);
  const shared = new URL(await ClipboardHelper.getString()).searchParams.get('market');
  expect(shared).toBe(next!.id);
  open(PREDICT.MARKET_LIST);
  await predictLink.open({ params: { market: shared } } as never);
  await expect.element(inBrowser('predict-up-down-target')).toHaveTextContent('Set at');
  await leave();
});

it('finds a market by text, and offers a retry wherever something cannot be loaded', async () => {
  await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  await control.setScenario('polymarket', 'down');
  open(PREDICT.MARKET_LIST);
  const retry = inBrowser('predict-home-trending-error-state-retry');
  await expect.element(retry).toBeInTheDocument();
  await control.setScenario('polymarket', 'normal');
  await retry.click();
  await expect.element(page.getByTestId(/^predict-home-trending-card-\d+$/).first()).toBeInTheDocument();

  await inBrowser(PredictHomeSelectorsIDs.SEARCH_BUTTON).click();
  await inBrowser(PredictSearchSelectorsIDs.FIELD).fill('mayor');
  await inBrowser('predict-market-card-20002-open').click();
  await expect.element(page.getByText('Ada Lind').last()).toBeVisible();
});

it('loads more pages until a market can be shown, and stops after a few pages until the user asks for more', async () => {
  await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  const { PredictController } = Engine.context;
  const market = await PredictController.getMarket({ marketId: '20005' });
  // All other markets belong to a game, and are only shown on its page.
  let fitting = 3;
  const read = vi.spyOn(PredictController, 'listMarkets').mockImplementation(async ({ afterCursor = '1' }) => {
    const parentMarketId = Number(afterCursor) === fitting ? undefined : '1';
    return { markets: [{ ...market, id: afterCursor, parentMarketId }], nextCursor: String(Number(afterCursor) + 1) };
  });
  try {
    open(PREDICT.FEED, { feedId: 'politics' });
    await expect.element(inBrowser('predict-market-card-3')).toBeVisible();

    fitting = 9;
    open(PREDICT.FEED, { feedId: 'crypto' });
    await expect.element(inBrowser(PredictFeedViewSelectorsIDs.EMPTY_STATE)).toBeVisible();
    const pages = read.mock.calls.filter(([{ tagSlugs }]) => tagSlugs?.includes('crypto'));
    expect(pages).toHaveLength(6);
    await inBrowser(PredictFeedViewSelectorsIDs.READ_ON_BUTTON).click();
    await expect.element(inBrowser('predict-market-card-9')).toBeVisible();
  } finally {
    read.mockRestore();
  }
});

it('opens links to markets and categories, and ignores malformed ones', async () => {
  const { store } = await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  await expect.poll(() => selectPredictEnabledFlag(store.getState())).toBe(true);
  const follow = (params: object) => predictLink.open({ params } as never);
  await follow({ market: '20001' });
  await expect.element(page.getByText('Will the budget pass before February?').last()).toBeVisible();
  const chart = inBrowser('predict-chance-chart');
  await expect.element(chart).toBeVisible();
  const lift = holdFinger(chart.element());
  await expect.element(inBrowser('predict-chart-tooltip')).toHaveTextContent(/Yes \d+%/);
  lift();
  await expect.element(inBrowser('predict-chart-tooltip')).not.toBeInTheDocument();
  await follow({ market: '../../20001', tab: 'crypto' });
  await expect.element(page.getByText('Will Bitcoin reach $100,000 before April?').last()).toBeVisible();
  await expect.element(inBrowser(PredictFeedViewSelectorsIDs.MARKET_LIST)).toBeVisible();
});

it('offers each side of a yes/no market once', async () => {
  const { store } = await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
  await expect.poll(() => selectPredictEnabledFlag(store.getState())).toBe(true);
  open(PREDICT.MARKET_DETAILS, { marketId: '20005' });
  const screen = inBrowser(PredictMarketDetailsSelectorsIDs.SCREEN);
  await expect.element(screen.getByText('Chance of Yes')).toBeVisible();
  await expect.element(screen.getByRole('button', { name: /^Yes/ })).toBeVisible();
  await expect.element(screen.getByRole('button', { name: /^No/ })).toBeVisible();
});

it.each([
  ['30201', ['ARS', 'DRAW', 'CHE']],
  ['30002', ['DAL', 'PHI']],
])('every button of the game %s buys the side that it shows', async (marketId, sides) => {
  const bought: PredictBuySheetParams[] = [];
  const sheets = {
    openBuySheet: (params: PredictBuySheetParams) => void bought.push(params),
    openSellSheet: () => undefined,
    dismissPreviewSheet: () => undefined,
    isBuySheetOpen: false,
  };
  const Root = Object.assign(
    () => (
      <PreviewSheetContext.Provider value={sheets}>
        <PredictRoot />
      </PreviewSheetContext.Provider>
    ),
    { screens: PredictRoot.screens },
  );
  const screens: ScreenTable = { [PREDICT.ROOT]: { getComponent: () => Root } };
  const { store } = await renderFeature({ screens }, testWallets.funded);
  // Without the flags, no league has games.
  await expect.poll(() => selectPredictEnabledFlag(store.getState())).toBe(true);
  open(PREDICT.MARKET_DETAILS, { marketId });
  const market: PredictMarketRecord = await Engine.context.PredictController.getMarket({ marketId });
  await expect.poll(() => Engine.context.PredictController.state.eligibility.eligible).toBe(true);
  await expect.element(page.getByTestId('predict-sport-outcome-card').first()).toBeVisible();

  for (const { id, title, shortTitle = title } of market.outcomes.flatMap(({ tokens }) => tokens)) {
    const button = page.getByTestId(`predict-sport-outcome-card-buy-${id}`);
    if (button.elements().length === 0) continue;
    await expect.element(button).toHaveTextContent(new RegExp(`^${shortTitle.replace('+', '\\+')} \\d+¢$`));
    await button.click();
    expect(bought.at(-1)).toMatchObject({ market: { id: marketId }, outcomeToken: { id, title } });
  }
  const winners = bought.filter(({ outcome }) => outcome.sportsMarketType === 'moneyline');
  expect(winners.map(({ outcomeToken: { shortTitle, title } }) => shortTitle ?? title)).toEqual(sides);
  expect(bought.length).toBeGreaterThan(winners.length);
});

it('shows the second venue when the flags select it, and sells nothing there', async () => {
  await control.setScenario('flags', 'predict-second-venue');
  try {
    const { store } = await renderFeature({ screens: PREDICT_SCREENS }, testWallets.funded);
    await expect.poll(() => resolveActiveVenue(selectPredictConfig(store.getState()))).toBe('kalshi');
    open(PREDICT.MARKET_LIST);
    const game = 'game-nfl-kc-nfl-buf';
    await inBrowser(PredictHomeTestIds.gameQuote(game, 'away')).click();
    await expect.element(inBrowser(PredictEventScreenTestIds.GAME_HEADER)).toBeVisible();
    await inBrowser(PredictEventScreenTestIds.BACK).click();

    await inBrowser(PredictHomeTestIds.sectionHeader('sports-football-nfl')).click();
    await inBrowser(PredictFeedScreenTestIds.tab('props')).click();
    await expect.element(inBrowser(PredictFeedScreenTestIds.LIST)).toHaveTextContent('wins this season');
    // Categories belong to the first venue.
    open(PREDICT.MARKET_LIST, { tab: 'crypto' });
    await expect.element(page.getByText('Will Bitcoin reach $100,000 before April?').last()).toBeVisible();
  } finally {
    await control.setScenario('flags', 'normal');
  }
});
