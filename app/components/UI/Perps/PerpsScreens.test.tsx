import { type Hex, ZERO_ADDRESS } from '@nembra/primitives';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { setLocale } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectPerpsChartPreferredCandlePeriod } from '~/selectors/perpsChart';
import { TOKEN_PAGE_TABLES } from '~/tables/tokenPage';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { perpsAssetLink } from './frame/links';
import { PERPS_SCREENS } from './routes';
import {
  PerpsOrderBookSelectorsIDs as book,
  getPerpsMarketRowTestId,
  PerpsChartSelectorsIDs,
  PerpsHomeViewSelectorsIDs,
  PerpsMarketDetailsViewSelectorsIDs,
  PerpsMarketHeaderSelectorsIDs,
  PerpsMarketListViewSelectorsIDs,
  PerpsProviderSelectorsIDs,
  PerpsTransactionsSelectorsIDs as transactions,
} from './testIds';

const { PERPS } = RouteNames;
const control = controlWorld(worldUrl);
const setPrice = (price: number, coin = 'ETH') => control.run('hyperliquid', 'setPrice', { coin, price });
const top = (testId: string) => page.getByTestId(testId).last();

afterEach(() => setPrice(2500));

async function openPerps() {
  const rendered = await renderFeature(
    { screens: PERPS_SCREENS, provider: AccessRestrictedProvider },
    testWallets.funded,
  );
  const { PerpsController, RemoteFeatureFlagController } = Engine.context;
  // If the flags arrive after the connection was made, it is replaced and running requests fail.
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  PerpsController.startEligibilityMonitoring();
  EngineService.flushState();
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await expect.poll(() => Engine.context.PerpsController.getActiveProviderOrNull()).not.toBeNull();
  await expect.element(page.getByTestId(PerpsHomeViewSelectorsIDs.BALANCE)).toHaveTextContent('Available');
  return rendered;
}

it('finds a market by search, and shows its live price on every screen', async () => {
  const { store } = await openPerps();
  await page.getByTestId(PerpsHomeViewSelectorsIDs.SEARCH_BUTTON).click();
  await page.getByTestId(PerpsMarketListViewSelectorsIDs.SEARCH_FIELD).fill('eth');
  const row = top(getPerpsMarketRowTestId('ETH'));
  await setPrice(2600);
  await expect.element(row).toHaveTextContent('$2,600');
  await row.click();

  const { PRICE, FULLSCREEN_BUTTON } = PerpsMarketDetailsViewSelectorsIDs;
  await expect.element(page.getByTestId(PRICE)).toHaveTextContent(/^\$2,600$/);
  await setPrice(2700);
  await expect.element(page.getByTestId(PRICE)).toHaveTextContent(/^\$2,700$/);
  await page.getByTestId(FULLSCREEN_BUTTON).click();
  const bar = page.getByTestId(PerpsChartSelectorsIDs.OHLCV_BAR);
  await expect.element(bar).toHaveTextContent('$2,700Close');

  // The shortest candle interval and the longest.
  for (const period of ['1m', '1M'] as const) {
    await top(PerpsChartSelectorsIDs.MORE_PERIODS).click();
    await page.getByTestId(`${PerpsChartSelectorsIDs.PERIOD_SHEET_OPTION}${period}`).click();
    await expect.element(bar).toHaveTextContent('$2,700Close');
    expect(selectPerpsChartPreferredCandlePeriod(store.getState())).toBe(period);
  }
  await userEvent.keyboard('{Escape}');
  await expect.element(bar).not.toBeInTheDocument();
  const star = page.getByTestId(PerpsMarketHeaderSelectorsIDs.FAVORITE_BUTTON);
  const press = (element: Element) => (element as HTMLElement).click();
  for (const _time of [1, 2, 3]) press(star.element());
  expect(Engine.context.PerpsController.getWatchlistMarkets()).toEqual(['ETH']);
  await expect.element(star).toHaveAttribute('aria-pressed', 'true');
  await expect.element(page.getByText('Your watchlist is full')).not.toBeInTheDocument();

  // Pressing a row twice opens only one screen.
  NavigationHolder.navigation?.goBack();
  await expect.element(star).not.toBeInTheDocument();
  for (const _time of [1, 2]) press(row.element());
  await expect.element(star).toBeVisible();
  NavigationHolder.navigation?.goBack();
  await expect.element(star).not.toBeInTheDocument();
});

it("opens markets from a coin's page and from a link", async () => {
  const tables = { tokenPage: () => TOKEN_PAGE_TABLES };
  const screens = { ...PERPS_SCREENS, ...TOKEN_DETAILS_SCREENS };
  await renderFeature({ screens, tables, provider: AccessRestrictedProvider }, testWallets.funded);
  NavigationHolder.navigation?.navigate('AssetStackFlow', { chainId: '0x1', address: ZERO_ADDRESS });
  await page.getByTestId('token-perps-discovery').click();
  const name = page.getByTestId(PerpsMarketHeaderSelectorsIDs.ASSET_NAME).last();
  await expect.element(name).toHaveTextContent('Ethereum');
  const open = (symbol: string) => perpsAssetLink.open({ params: { symbol } } as never);
  await open('xyz:TSLA');
  await expect.element(name).toHaveTextContent('Tesla');
  await open('NOSUCH');
  const { UNKNOWN } = PerpsMarketDetailsViewSelectorsIDs;
  await expect.element(page.getByTestId(UNKNOWN)).toHaveTextContent("can't be found");
  const viewed = Engine.context.PerpsController.getRecentlyViewedMarkets();
  expect(viewed).toEqual(['xyz:TSLA', 'ETH']);
  await open('<b>no symbol</b>');
  await expect.element(page.getByTestId(PerpsMarketListViewSelectorsIDs.SEARCH_FIELD)).toBeVisible();
});

it("shows the account's positions, except when amounts are hidden or on another network", async () => {
  await openPerps();
  const { PerpsController, PreferencesController } = Engine.context;
  const order = {
    symbol: 'ETH',
    isBuy: true,
    size: '0.5',
    orderType: 'market',
    leverage: 10,
    currentPrice: 2500,
  } as const;
  expect(await PerpsController.placeOrder({ ...order, stopLossPrice: '2400' })).toMatchObject({ success: true });
  const home = page.getByTestId(PerpsHomeViewSelectorsIDs.CONTAINER);
  await expect.element(home).toHaveTextContent('ETH 10x long');
  await expect.element(home).toHaveTextContent('0.5 ETH');

  PreferencesController.setPrivacyMode(true);
  await expect.element(home).not.toHaveTextContent('0.5 ETH');
  await expect.element(home).not.toHaveTextContent('$1,250');
  await expect.element(home).not.toHaveTextContent('on open positions$');
  await expect.poll(() => home.getByTestId(/^perps-transaction-/).elements().length).toBeGreaterThan(0);
  await home
    .getByTestId(/^perps-transaction-/)
    .first()
    .click();
  const details = page.getByTestId(transactions.DETAILS);
  await expect.element(details).toHaveTextContent('Price');
  await expect.element(details).not.toHaveTextContent(/0\.5 ETH|Fee\$/);
  NavigationHolder.navigation?.goBack();
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.TRANSACTIONS });
  await page.getByTestId(`${transactions.TAB}orders`).click();
  const history = page.getByTestId(transactions.CONTAINER);
  await expect.poll(() => history.getByTestId(/^perps-transaction-order/).elements().length).toBeGreaterThan(0);
  await expect.element(history).not.toHaveTextContent('0.5 ETH');
  NavigationHolder.navigation?.goBack();
  PreferencesController.setPrivacyMode(false);

  await home.getByText('ETH 10x long').click();
  const card = page.getByTestId(PerpsMarketDetailsViewSelectorsIDs.POSITION);
  await expect.element(card).toHaveTextContent('SL $2,400');
  NavigationHolder.navigation?.goBack();

  await page.getByTestId(PerpsProviderSelectorsIDs.BADGE).click();
  await page.getByTestId(`${PerpsProviderSelectorsIDs.OPTION}hyperliquid-testnet`).click();
  await expect.element(page.getByTestId(PerpsProviderSelectorsIDs.BADGE)).toHaveTextContent('Testnet');
  await expect.element(home).not.toHaveTextContent('ETH 10x long');
  await PerpsController.toggleTestnet();
  // Closing the position before the connection is back would fail and leave it for other tests.
  await expect.element(home).toHaveTextContent('ETH 10x long');
  expect(await PerpsController.closePosition({ symbol: 'ETH' })).toMatchObject({ success: true });
});

it('shows an error instead of an empty list when deposits cannot be read', async () => {
  await openPerps();
  const provider = Engine.context.PerpsController.getActiveProvider();
  const read = vi.spyOn(provider, 'getUserHistory').mockImplementation(async ({ mustBeComplete } = {}) => {
    if (mustBeComplete) throw new Error('The exchange is silent');
    return [];
  });
  // A withdrawal that arrives as another token is listed from the wallet's own transactions.
  Engine.context.TransactionController.confirmExternalTransaction(
    {
      id: 'exchanged',
      chainId: '0xa4b1',
      networkClientId: 'arbitrum-mainnet',
      status: TransactionStatus.submitted,
      time: Date.now(),
      type: TransactionType.perpsWithdraw,
      txParams: { from: testWallets.funded.addresses[0] as Hex },
    },
    {},
  );
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.TRANSACTIONS });
  await page.getByTestId(`${transactions.TAB}money`).click();
  await expect.element(page.getByTestId(/^perps-transaction-.*exchanged/)).toBeVisible();
  const failure = page.getByTestId(transactions.ERROR);
  await expect.element(failure).toBeVisible();
  read.mockRestore();
  await failure.getByRole('button').click();
  await expect.element(page.getByTestId(transactions.CONTAINER)).toHaveTextContent('Added');
});

it('finds funding payments that are months old', async () => {
  await openPerps();
  const { PerpsController } = Engine.context;
  const paidAt = Date.now() - 100 * 86_400_000;
  const money = { size: '1', price: '150', pnl: '0', fee: '0.1', feeToken: 'USDC' };
  const fill = {
    ...money,
    orderId: '1',
    symbol: 'SOL',
    side: 'buy',
    direction: 'Open Long',
    timestamp: paidAt,
  } as const;
  vi.spyOn(PerpsController, 'getOrderFills').mockResolvedValue([fill]);
  const payment = { symbol: 'SOL', amountUsd: '-0.5', rate: '0.0001', timestamp: paidAt };
  let isRefused = true;
  vi.spyOn(PerpsController.getActiveProvider(), 'getFunding').mockImplementation(
    async ({ startTime = Date.now(), endTime = Date.now() } = {}) => {
      if (startTime > paidAt || paidAt > endTime) return [];
      if (isRefused) throw new Error('Too many requests');
      return [payment];
    },
  );
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.TRANSACTIONS });
  await page.getByTestId(`${transactions.TAB}funding`).click();
  // The list must not look complete when the exchange refuses to answer.
  const failure = page.getByTestId(transactions.ERROR);
  await expect.element(failure).toBeVisible();
  isRefused = false;
  await failure.getByRole('button').click();
  await expect.element(page.getByText('Paid funding fee')).toBeVisible();
});

it("shows a market's order book in the chosen price steps", async () => {
  await openPerps();
  NavigationHolder.navigation?.navigate(PERPS.ROOT, {
    screen: PERPS.MARKET_DETAILS,
    params: { market: { symbol: 'ETH' } },
  });
  await top(book.OPEN_BUTTON).click();
  const readPrices = (side: string) =>
    page
      .getByTestId(`${book.ROW}${side}`)
      .elements()
      .map((row) => Number(row.lastElementChild?.textContent?.replace(/[$,]/g, '')));
  await expect.poll(() => readPrices('bid').length).toBeGreaterThan(3);
  await top(book.GROUPING_BUTTON).click();
  await top(`${book.GROUPING_OPTION}10`).click();
  await expect.element(top(book.GROUPING_BUTTON)).toHaveTextContent('10');
  await expect.poll(() => readPrices('ask').every((price) => price > 2500 && price % 10 === 0)).toBe(true);
  expect(readPrices('bid').every((price) => price <= 2500 && price % 10 === 0)).toBe(true);
});

it('keeps the page of the chart when another period is chosen', async () => {
  await openPerps();
  const params = { market: { symbol: 'ETH' } };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  const readFrame = () => top(PerpsMarketDetailsViewSelectorsIDs.CHART).element().querySelector('iframe');
  await expect.poll(readFrame).toBeTruthy();
  const frame = readFrame();
  const period = top(`${PerpsChartSelectorsIDs.PERIOD}4h`);
  await period.click();
  await expect.element(period).toHaveAttribute('aria-pressed', 'true');
  expect(frame?.isConnected).toBe(true);
});

it("writes an order's status in the user's language", async () => {
  await renderFeature({ screens: PERPS_SCREENS, provider: AccessRestrictedProvider }, testWallets.funded);
  await setLocale('de');
  const order = { text: 'Canceled', statusType: 'canceled', size: '1', filled: '0' };
  const transaction = { id: '1', type: 'order', title: 'Limit', timestamp: Date.now(), asset: 'ETH', order };
  NavigationHolder.navigation?.navigate(PERPS.ORDER_TRANSACTION, { transaction });
  await expect.element(page.getByTestId(transactions.DETAILS)).toHaveTextContent('StatusStorniert');
});
