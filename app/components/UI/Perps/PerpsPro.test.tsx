import { PerpsMode } from '@nembra/perps-controller';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { PERPS_SCREENS } from './routes';
import {
  PerpsTradeButtonsSelectorsIDs as buttons,
  PerpsOrderDetailsViewSelectorsIDs as details,
  PerpsProOrderFormSelectorsIDs as form,
  getPerpsMarketRowTestId,
  getPerpsProOrderRowSelector,
  getPerpsProPositionRowSelector,
  PerpsProMarketViewSelectorsIDs as ids,
  PerpsModeSelectionSelectorsIDs as modes,
  PerpsHeroCardSelectorsIDs as share,
  PerpsOrderSelectorsIDs as sheets,
  PerpsTPSLViewSelectorsIDs as tpsl,
} from './testIds';

const { PERPS } = RouteNames;
const control = controlWorld(worldUrl);
const setPrice = (price: number) => control.run('hyperliquid', 'setPrice', { coin: 'ETH', price });
const at = (testId: string) => page.getByTestId(testId).last();
const perps = () => Engine.context.PerpsController;

afterEach(() => setPrice(2500));

async function openPro(symbol: string) {
  await renderFeature({ screens: PERPS_SCREENS, provider: AccessRestrictedProvider }, testWallets.funded);
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params: { market: { symbol } } });
  await at(`${ids.MODE}pro`).click();
  await expect.poll(() => perps().state.mode).toBe(PerpsMode.Pro);
  await expect.poll(() => perps().state.isEligible).toBe(true);
}

/** Other tests on this page trade with the same account, so their positions are closed first. */
async function closeWhatIsOpen() {
  const close = async () => {
    if ((await perps().getPositions()).length > 0) await perps().closePositions({ closeAll: true });
    return perps().getPositions();
  };
  await expect.poll(close).toEqual([]);
}

async function chooseType(type: string) {
  await at(form.TYPE).click();
  await at(`${sheets.TYPE_OPTION}${type}`).click();
  await expect.element(page.getByTestId(sheets.TYPE_SHEET)).not.toBeInTheDocument();
}

it("shows the order button and the market's name in full on a small phone", async () => {
  await page.viewport(360, 640);
  await openPro('ETH');
  await expect.element(at(form.PLACE_BUTTON)).toBeInViewport({ ratio: 1 });
  const name = at(ids.HEADER_SYMBOL);
  await expect.element(name).toHaveTextContent('Ethereum');
  const { scrollWidth, clientWidth } = name.element();
  expect(scrollWidth).toBeLessThanOrEqual(clientWidth);
});

it('takes a price from the order book, and limits reduce-only orders to the position', async () => {
  await openPro('ETH');
  await expect.element(at(`${ids.ORDER_BOOK_ROW}bid`)).toBeVisible();
  await at(`${ids.ORDER_BOOK_ROW}bid`).click();
  await expect.element(at(form.TYPE)).toHaveTextContent('Limit');
  const price = (at(form.LIMIT_PRICE).element() as HTMLInputElement).value;
  await at(form.SIZE).fill('0.05');
  await expect.element(at(form.PLACE_BUTTON)).toBeEnabled();
  await at(form.PLACE_BUTTON).click();
  await expect.element(page.getByText('Order placed')).toBeVisible();
  const [resting] = await perps().getOpenOrders();
  expect(resting).toMatchObject({ side: 'buy', size: '0.05', reduceOnly: false });
  expect(Number(resting?.price)).toBe(Number(price));
  await perps().cancelOrder({ orderId: resting!.orderId, symbol: 'ETH' });

  await closeWhatIsOpen();
  await perps().placeOrder({ symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market', currentPrice: 2500 });
  await expect.element(at(getPerpsProPositionRowSelector('ETH'))).toHaveTextContent('0.1 ETH');
  await at(`${form.DIRECTION}short`).click();
  await chooseType('market');
  await at(form.REDUCE_ONLY).getByRole('switch').click();
  await at(form.SIZE).fill('0.2');
  await expect.element(page.getByTestId(`${form.NOTICE}-reduce-only`)).toHaveTextContent('more than your position');
  await expect.element(at(form.PLACE_BUTTON)).toBeDisabled();
  await at(form.SIZE).fill('0.1');
  await at(form.PLACE_BUTTON).click();
  await expect.poll(async () => (await perps().getPositions()).length).toBe(0);
});

it('keeps a size typed in coins for a later visit, until its order is sent', async () => {
  await openPro('ETH');
  await closeWhatIsOpen();
  const comeBack = async () => {
    const { navigation } = NavigationHolder;
    navigation?.goBack();
    await expect.element(page.getByTestId(ids.CONTAINER)).not.toBeInTheDocument();
    navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params: { market: { symbol: 'ETH' } } });
    await expect.element(at(form.PLACE_BUTTON)).toBeVisible();
  };
  await chooseType('market');
  await at(form.SIZE).fill('0.05');
  await comeBack();
  await setPrice(2600);
  await expect.element(page.getByText(/about \$130/)).toBeVisible();
  await expect.element(at(form.SIZE)).toHaveValue('0.05');
  await expect.element(at(form.PLACE_BUTTON)).toBeEnabled();

  const placeOrder = perps().placeOrder.bind(perps());
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const held = vi.spyOn(perps(), 'placeOrder').mockImplementation((params) => answered.then(() => placeOrder(params)));
  onTestFinished(() => held.mockRestore());
  await at(form.PLACE_BUTTON).click();
  // The app may be closed at any time from now on.
  await expect.poll(() => perps().getPendingTradeConfiguration('ETH')).toBeUndefined();
  await comeBack();
  await expect.element(at(sheets.ON_ITS_WAY)).toHaveTextContent('Your order for 0.05 ETH is on its way.');
  await expect.element(at(form.SIZE)).toHaveValue('');
  answer();
  await expect.element(at(getPerpsProPositionRowSelector('ETH'))).toHaveTextContent('0.05 ETH');
  await expect.element(page.getByTestId(sheets.ON_ITS_WAY)).not.toBeInTheDocument();
  await perps().closePosition({ symbol: 'ETH' });
});

it('offers to close all positions only while none is filtered out', async () => {
  await openPro('ETH');
  const open = { size: '0.1', orderType: 'market', leverage: 3 } as const;
  // Retried, since the wallet may still be selecting its account.
  const openLong = () => perps().placeOrder({ ...open, symbol: 'ETH', isBuy: true });
  await expect.poll(async () => (await openLong()).success).toBe(true);
  await perps().placeOrder({ ...open, symbol: 'BTC', isBuy: false, size: '0.001' });
  const short = at(getPerpsProPositionRowSelector('BTC'));
  await expect.element(short).toBeVisible();
  await expect.element(at(ids.CLOSE_ALL)).toBeVisible();
  await at(ids.SIDE_FILTER).click();
  await expect.element(short).not.toBeInTheDocument();
  await expect.element(at(getPerpsProPositionRowSelector('ETH'))).toBeVisible();
  await expect.element(at(ids.CLOSE_ALL)).not.toBeInTheDocument();
  await perps().closePositions({ closeAll: true });
});

it("sets the stop loss of another market's position with that market's decimals", async () => {
  await openPro('BTC');
  await closeWhatIsOpen();
  const open = { symbol: 'DOGS', isBuy: true, size: '100000', orderType: 'market', leverage: 3 } as const;
  // Retried, since the wallet may still be selecting its account.
  await expect.poll(async () => (await perps().placeOrder(open)).success).toBe(true);
  await at(getPerpsProPositionRowSelector('DOGS')).getByTestId(buttons.EXITS).click();
  await at(`${tpsl.PRESET}-25`).click();
  await at(tpsl.CONFIRM_BUTTON).click();
  const readStop = async () => {
    const [position] = await perps().getPositions();
    return Number(position?.stopLossPrice) / Number(position?.entryPrice);
  };
  await expect.poll(readStop).toBeCloseTo(1 - 0.25 / 3, 2);
  await perps().closePositions({ closeAll: true });
});

it('offers the view mode on the perps home', async () => {
  await renderFeature({ screens: PERPS_SCREENS, provider: AccessRestrictedProvider }, testWallets.funded);
  NavigationHolder.navigation?.navigate(PERPS.ROOT);
  await at('perps-more-mode').click();
  await at(`${modes.OPTION}pro`).click();
  await expect.element(page.getByTestId(modes.SHEET)).not.toBeInTheDocument();
  NavigationHolder.navigation?.navigate(PERPS.ROOT, {
    screen: PERPS.MARKET_DETAILS,
    params: { market: { symbol: 'ETH' } },
  });
  await expect.element(at(ids.CONTAINER)).toBeVisible();
});

it("closes a position's sheet with Android's back button", async () => {
  await openPro('ETH');
  await closeWhatIsOpen();
  const long = { symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market', leverage: 3 } as const;
  await expect.poll(async () => (await perps().placeOrder(long)).success).toBe(true);
  await at(buttons.MODIFY).click();
  await expect.element(at(buttons.MODIFY_SHEET)).toBeVisible();
  // In the browser, this key's release stands for the button, which only the modal around the sheet is told of.
  document.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape' }));
  await expect.element(page.getByTestId(buttons.MODIFY_SHEET)).not.toBeInTheDocument();
  await perps().closePosition({ symbol: 'ETH' });
});

it('shows the price in the header while the order form is scrolled over it', async () => {
  await openPro('ETH');
  const price = at(ids.HEADER_PRICE);
  await expect.element(price).toHaveTextContent('$2,500');
  const readOpacity = () => getComputedStyle(price.element().closest('[aria-hidden]')!).opacity;
  expect(readOpacity()).toBe('0');
  at(form.CONTAINER).element().scrollIntoView();
  await expect.poll(readOpacity).toBe('1');
});

it('remembers a market that was opened in the pro view', async () => {
  await openPro('ETH');
  const params = { market: { symbol: 'BTC' } };
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.MARKET_DETAILS, params });
  await expect.poll(() => perps().getRecentlyViewedMarkets()[0]).toBe('BTC');
});

it('shows the open orders first when a watched market has no position', async () => {
  await openPro('ETH');
  await closeWhatIsOpen();
  const order = { symbol: 'BTC', isBuy: true, size: '0.01', orderType: 'limit', price: '50000' } as const;
  const { orderId } = await perps().placeOrder(order);
  onTestFinished(async () => void (await perps().cancelOrder({ orderId: orderId!, symbol: 'BTC' })));
  perps().toggleWatchlistMarket('BTC');
  onTestFinished(() => void perps().toggleWatchlistMarket('BTC'));
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await page.getByTestId(getPerpsMarketRowTestId('BTC')).first().click();
  await expect.element(at(getPerpsProOrderRowSelector('BTC', 0))).toBeVisible();
});

it.each(['DOGS', 'xyz:TSLA'])('places a limit order for %s at a price from its order book', async (symbol) => {
  await openPro(symbol);
  await at(`${ids.ORDER_BOOK_ROW}bid`).click();
  await at(form.SIZE_UNIT).click();
  await at(form.SIZE).fill('25');
  const price = (at(form.LIMIT_PRICE).element() as HTMLInputElement).value;
  await expect.element(at(form.PLACE_BUTTON)).toBeEnabled();
  await at(form.PLACE_BUTTON).click();
  await expect.poll(async () => (await perps().getOpenOrders()).length).toBe(1);
  const [resting] = await perps().getOpenOrders();
  expect(resting).toMatchObject({ symbol, side: 'buy' });
  expect(Number(resting?.price)).toBe(Number(price));
  expect(Number(resting?.size) * Number(price)).toBeCloseTo(25, 0);
  await perps().cancelOrder({ orderId: resting!.orderId, symbol });
});

it('shows how much of a changed order is filled, and cancels the rest', async () => {
  await openPro('ETH');
  await chooseType('limit');
  await at(form.LIMIT_PRICE).fill('2400');
  await at(form.SIZE).fill('0.2');
  await expect.element(at(form.PLACE_BUTTON)).toBeEnabled();
  await at(form.PLACE_BUTTON).click();
  await at(`${ids.PANEL_TAB}orders`).click();
  const rowId = getPerpsProOrderRowSelector('ETH', 0);
  const row = at(rowId);
  await at(`${rowId}-price`).click();
  for (let digit = 0; digit < 2; digit++) await at(amount.key('delete')).click();
  for (const key of '50') await at(amount.key(key)).click();
  await at(`${details.EDIT_PRICE_SHEET}-confirm`).click();
  await expect.element(row).toHaveTextContent('$2,450');

  onTestFinished(async () => void (await control.run('hyperliquid', 'thinBook', { coin: 'ETH' })));
  await control.run('hyperliquid', 'thinBook', { coin: 'ETH', size: '0.05' });
  await setPrice(2440);
  await expect.poll(async () => (await perps().getPositions()).map(({ size }) => size)).toEqual(['0.05']);
  await expect.element(at(`${rowId}-price`)).not.toBeInTheDocument();
  await at(`${rowId}-details`).click();
  await expect.element(at(details.CONTAINER)).toHaveTextContent('Filled0.05 of 0.2 ETH');
  await expect.element(at(`${details.EDIT_BUTTON}-price`)).not.toBeInTheDocument();
  NavigationHolder.navigation?.goBack();
  await at(`${rowId}-cancel`).click();
  await expect.poll(async () => (await perps().getOpenOrders()).length).toBe(0);
  expect(await perps().getPositions()).toMatchObject([{ symbol: 'ETH', size: '0.05' }]);
  await perps().closePosition({ symbol: 'ETH' });
});

it('shows the whole slippage text', async () => {
  await openPro('ETH');
  await chooseType('market');
  await at(form.SIZE).fill('0.1');
  const slippage = page.getByText(/^about .* at most/);
  await expect.element(slippage).toBeVisible();
  const { scrollWidth, clientWidth } = slippage.element();
  expect(scrollWidth).toBeLessThanOrEqual(clientWidth);
});

it('triggers a stop order when the price is reached, and shares the position without amounts', async () => {
  await openPro('ETH');
  await chooseType('stop_market');
  await at(form.SIZE).fill('0.1');
  await at(form.TRIGGER_PRICE).fill('2400');
  await expect.element(page.getByText('The trigger price has to be above the market.')).toBeVisible();
  await at(form.TRIGGER_PRICE).fill('2600');
  await at(form.PLACE_BUTTON).click();
  await at(`${ids.PANEL_TAB}orders`).click();
  await expect.element(at(getPerpsProOrderRowSelector('ETH', 0))).toHaveTextContent('Long · Stop market');
  expect(await perps().getPositions()).toEqual([]);
  await setPrice(2610);
  await expect.poll(async () => (await perps().getPositions()).map(({ size }) => size)).toEqual(['0.1']);
  await at(`${ids.PANEL_TAB}positions`).click();
  await at(share.OPEN_BUTTON).click();
  const card = at(share.CARD);
  await expect.element(card).toHaveTextContent('ETH, 3x long');
  await expect.element(card).toHaveTextContent('Price$2,610');
  // The shared picture must not reveal the size or the profit.
  expect(card.element().textContent).not.toMatch(/0\.1|261\b/);
  await perps().closePosition({ symbol: 'ETH' });
});
