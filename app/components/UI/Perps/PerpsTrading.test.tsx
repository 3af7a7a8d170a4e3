import { HYPERLIQUID_ASSET_CONFIGS, STOP_LOSS_PROMPT_CONFIG } from '@nembra/perps-controller';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ActivityTab } from '~/components/UI/Activity/routes';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { AccessRestrictedProvider } from '~/components/UI/Compliance';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ACTIVITY_TABLES } from '~/tables/activity';
import { renderFeature } from '~/test/renderFeature';
import { selectNewAccount } from '~/test/selectNewAccount';
import { worldUrl } from '~/test/worldUrl';
import { PERPS_SCREENS } from './routes';
import {
  PerpsTradeButtonsSelectorsIDs as buttons,
  PerpsClosePositionViewSelectorsIDs as close,
  PerpsOrderDetailsViewSelectorsIDs as details,
  PerpsTransactionsSelectorsIDs as history,
  PerpsHomeViewSelectorsIDs as home,
  PerpsMarketDetailsViewSelectorsIDs as market,
  PerpsOrderSelectorsIDs as order,
  PerpsPositionsViewSelectorsIDs as positions,
  PerpsTPSLViewSelectorsIDs as tpsl,
} from './testIds';
import { readTrader } from './trading/tradeSteps';
import { usePerpsTradeEntry } from './trading/usePerpsTrading';

const { PERPS } = RouteNames;
/** Any unused route name, since this test renders no Activity tab. */
const ACTIVITY = RouteNames.EARN.ROOT;
const control = controlWorld(worldUrl);
const exchange = (command: string, input: object) => control.run('hyperliquid', command as never, input as never);
const setPrice = (price: number, coin = 'ETH') => exchange('setPrice', { coin, price });
const at = (testId: string) => page.getByTestId(testId).last();
const perps = () => Engine.context.PerpsController;
const type = async (digits: string) => {
  for (const digit of digits) await at(amount.key(digit)).click();
};

/** The second press may come after the first was answered, while the screen is still closing. */
async function pressTwice(testId: string) {
  await expect.element(at(testId)).toBeEnabled();
  const button = at(testId).element() as HTMLElement;
  button.click();
  await new Promise((resolve) => setTimeout(resolve, 120));
  button.click();
}

afterEach(() => setPrice(2500));

async function openMarket(symbol: string) {
  const screens = { ...PERPS_SCREENS, [ACTIVITY]: { getComponent: () => ActivityTab } };
  const tables = { activity: () => ACTIVITY_TABLES };
  await renderFeature({ screens, provider: AccessRestrictedProvider, tables }, testWallets.funded);
  NavigationHolder.navigation?.navigate(PERPS.ROOT, {
    screen: PERPS.MARKET_DETAILS,
    params: { market: { symbol } },
  });
  // A new phone gets its flags late, and then connects again for the markets that they offer.
  await expect.poll(() => perps().state.hip3ConfigVersion > 0 && perps().hasCurrentHip3Config()).toBe(true);
  await expect.poll(() => perps().getActiveProviderOrNull()).not.toBeNull();
  await expect.poll(() => perps().state.isEligible).toBe(true);
}

const readPosition = async (symbol: string) => (await perps().getPositions()).find((one) => one.symbol === symbol);

it('opens, protects, enlarges, reduces, flips and closes a position with the figures shown on screen', async () => {
  await openMarket('ETH');
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
  await type('1000');
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.SIZE)).toHaveTextContent('0.4 ETH');
  await expect.element(at(order.FEE)).toHaveTextContent('$0.45');
  // The figures are only estimates until the exchange has sent the market's rules.
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  const shown = at(order.LIQUIDATION_PRICE).element().textContent ?? '';

  await at(order.EXITS).click();
  await at(`${tpsl.PRESET}25`).click();
  await at(`${tpsl.PRESET}-25`).click();
  await at(tpsl.CONFIRM_BUTTON).click();
  await expect.element(at(order.EXITS)).toHaveTextContent('TP 25%, SL 25%');
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  const place = at(order.PLACE_BUTTON).element() as HTMLElement;
  for (const _press of [1, 2]) place.click();
  await expect.element(page.getByText('Order filled')).toBeVisible();

  const position = await readPosition('ETH');
  expect(position).toMatchObject({ size: '0.4', leverage: { type: 'isolated', value: 3 } });
  expect(Number(shown.replace(/[^\d.]/g, ''))).toBeCloseTo(Number(position?.liquidationPrice), -1);
  expect(position).toMatchObject({ takeProfitPrice: '2708.3', stopLossPrice: '2291.7' });

  await at(buttons.MARGIN).click();
  await at(`${buttons.MARGIN_SHEET}-add`).click();
  await type('100');
  await pressTwice(`${buttons.MARGIN_SHEET}-amount-confirm`);
  await expect.element(page.getByText('$100 added')).toBeVisible();
  const margin = Number((await readPosition('ETH'))?.marginUsed);
  expect(margin - Number(position?.marginUsed)).toBeCloseTo(100, 1);

  await at(buttons.MODIFY).click();
  await at(`${buttons.MODIFY_SHEET}-reduce`).click();
  await expect.element(at(close.CONFIRM_BUTTON)).toHaveTextContent('Close 50%');
  await expect.element(at(close.RECEIVE)).toHaveTextContent('$');
  await at(close.CONFIRM_BUTTON).click();
  await expect.element(page.getByText('Position closed in part')).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ size: '0.2' });

  await at(buttons.MODIFY).click();
  await at(`${buttons.MODIFY_SHEET}-reverse`).click();
  await pressTwice(buttons.FLIP_CONFIRM);
  await expect.element(page.getByText('You are short on ETH now')).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ size: '-0.2' });

  await at(buttons.CLOSE).click();
  await at(close.CONFIRM_BUTTON).click();
  await expect.element(page.getByText('Position closed', { exact: true })).toBeVisible();
  expect(await perps().getPositions()).toEqual([]);

  NavigationHolder.navigation?.navigate(ACTIVITY);
  const trades = page.getByTestId(/^transaction-item-/);
  await expect.element(trades.filter({ hasText: 'Closed short' }).first()).toHaveTextContent('0.2 ETH');
  await expect.element(trades.filter({ hasText: 'Opened short' }).first()).toBeVisible();
  await trades.filter({ hasText: 'Closed short' }).first().click();
  await expect.element(at(history.DETAILS)).toHaveTextContent('Closed short');
  await at(history.TRADE_AGAIN).click();
  await expect.element(at(buttons.LONG)).toBeVisible();
});

it('shows at which price a leverage leads to liquidation, also before an amount is typed', async () => {
  await openMarket('ETH');
  await at(buttons.LONG).click();
  await at(order.LEVERAGE_BUTTON).click();
  await expect.element(at(order.LEVERAGE_SHEET)).toHaveTextContent('$1,700');
});

it('closes the part of a position that is worth a typed amount, and leaves no tiny rest', async () => {
  await openMarket('ETH');
  const long = { symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'market', leverage: 3 } as const;
  expect(await perps().placeOrder({ ...long, currentPrice: 2500 })).toMatchObject({ success: true });
  for (const { dollars, button, left } of [
    { dollars: '152.5', button: 'Close 15.3%', left: '0.339' },
    { dollars: '847', button: 'Close the position', left: undefined },
  ]) {
    await at(buttons.CLOSE).click();
    await at(close.AMOUNT).click();
    await type(dollars);
    await at(amount.CONTINUE_BUTTON).click();
    await expect.element(at(close.CONFIRM_BUTTON)).toHaveTextContent(button);
    await at(close.CONFIRM_BUTTON).click();
    await expect.poll(async () => (await readPosition('ETH'))?.size).toBe(left);
  }
});

it('counts a typed stop loss of less than 1% as a loss', async () => {
  await openMarket('ETH');
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
  await type('100');
  await at(amount.CONTINUE_BUTTON).click();
  await at(order.EXITS).click();
  await at(`${tpsl.FIELD}stopLossPercentage`).click();
  await type('0.6');
  await expect.element(at(`${tpsl.FIELD}stopLossPrice`)).toHaveTextContent('$2495');
  await expect.element(at(tpsl.CONFIRM_BUTTON)).toBeEnabled();
});

it('says so when a position could be closed but not be opened the other way', async () => {
  await openMarket('DOGE');
  await selectNewAccount();
  const { address: wallet } = Engine.context.AccountsController.getSelectedAccount();
  await exchange('credit', { wallet, dollars: '1000' });
  const long = { symbol: 'DOGE', isBuy: true, size: '500', orderType: 'market', leverage: 3 } as const;
  expect(await perps().placeOrder(long)).toMatchObject({ success: true });
  await at(buttons.MODIFY).click();
  await at(`${buttons.MODIFY_SHEET}-reverse`).click();
  await expect.element(at(buttons.FLIP_CONFIRM)).toBeEnabled();
  await exchange('capOpenInterest', { coin: 'DOGE', isCapped: true });
  onTestFinished(() => void exchange('capOpenInterest', { coin: 'DOGE', isCapped: false }));
  await at(buttons.FLIP_CONFIRM).click();
  await expect.element(page.getByText('Position closed', { exact: true })).toBeVisible();
  await expect.element(page.getByText(/^This market is full/).last()).toBeVisible();
  expect(await readPosition('DOGE')).toBeUndefined();
});

it('explains what a long order does to a short position, and offers exits only for what it opens', async () => {
  await openMarket('ETH');
  const short = { symbol: 'ETH', isBuy: false, size: '0.3', orderType: 'market', leverage: 3 } as const;
  const held = { ...short, stopLossPrice: '2900', currentPrice: 2500 };
  expect(await perps().placeOrder(held)).toMatchObject({ success: true });
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $3');
  await type('1000');
  await at(amount.CONTINUE_BUTTON).click();
  const outcome = at(order.OUTCOME);
  await expect
    .element(outcome)
    .toHaveTextContent(/^This closes your short and opens a long of 0.1 ETH. The take profit and stop loss/);
  await expect.element(at(order.EXITS)).toBeVisible();
  await expect.element(page.getByText('If ETH falls')).toBeVisible();
  await at(order.AMOUNT).click();
  await at(amount.key('delete')).click();
  for (const _digit of [1, 2]) await at(amount.key('delete')).click();
  await type('50');
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(outcome).toHaveTextContent(/^Your short shrinks to 0.24 ETH.$/);
  await expect.element(page.getByText('If ETH rises')).toBeVisible();
  await expect.element(at(order.EXITS)).not.toBeInTheDocument();

  await at(order.TYPE_BUTTON).click();
  await at(`${order.TYPE_OPTION}limit`).click();
  await expect.element(at(order.FILLED_AT_ONCE)).not.toBeInTheDocument();
  await at(order.LIMIT_PRICE).click();
  await type('2600');
  await at(`${order.LIMIT_PRICE_SHEET}-confirm`).click();
  await expect.element(at(order.FILLED_AT_ONCE)).toBeVisible();
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  await at(order.PLACE_BUTTON).click();
  await expect.element(page.getByText('Position closed in part')).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ size: '-0.24', stopLossPrice: '2900.0' });

  // The position is closed at the market price, even if the limit price would allow more.
  await at(buttons.CLOSE).click();
  await expect.element(at(close.RECEIVE)).toHaveTextContent('$');
  const received = at(close.RECEIVE).element().textContent ?? '';
  await page.getByRole('button', { name: 'Order type' }).last().click();
  await at(`${order.TYPE_OPTION}limit`).click();
  await at(close.LIMIT_PRICE).click();
  await type('2600');
  await at(`${order.LIMIT_PRICE_SHEET}-confirm`).click();
  await expect.element(at(order.FILLED_AT_ONCE)).toBeVisible();
  expect(at(close.RECEIVE).element().textContent?.slice(0, -3)).toBe(received.slice(0, -3));
  await at(close.CONFIRM_BUTTON).click();
  await expect.element(page.getByText('Position closed', { exact: true })).toBeVisible();
  expect(await perps().getPositions()).toEqual([]);
});

it('places a limit order, changes its price and cancels it', async () => {
  await openMarket('ETH');
  await at(buttons.SHORT).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
  await type('500');
  await at(amount.CONTINUE_BUTTON).click();
  await at(order.TYPE_BUTTON).click();
  await at(`${order.TYPE_OPTION}limit`).click();
  await expect.element(at(order.OBSTACLE)).toHaveTextContent('Set a limit price');
  await at(order.LIMIT_PRICE).click();
  await type('3000');
  await at(`${order.LIMIT_PRICE_SHEET}-confirm`).click();
  await at(order.PLACE_BUTTON).click();
  await expect.element(page.getByText('Order placed')).toBeVisible();
  const [placed] = await perps().getOpenOrders();
  expect(placed).toMatchObject({ side: 'sell', price: '3000.0', size: '0.1667', reduceOnly: false });

  await page.getByTestId(`perps-order-row-${placed?.orderId}`).click();
  await at(`${details.EDIT_BUTTON}-price`).click();
  await at(amount.key('delete')).click();
  await expect.element(at(`${details.EDIT_PRICE_SHEET}-confirm`)).toBeEnabled();
  await type('5.23');
  await expect.element(at(`${details.EDIT_PRICE_SHEET}-value`)).toHaveTextContent(/3,?005\.2$/);
  await at(`${details.EDIT_PRICE_SHEET}-confirm`).click();
  await expect.element(page.getByText('Order changed')).toBeVisible();
  const [changed] = await perps().getOpenOrders();
  expect(changed).toMatchObject({ side: 'sell', price: '3005.2', size: '0.1667', reduceOnly: false });

  await page.getByTestId(`perps-order-row-${changed?.orderId}`).click();
  await at(details.CANCEL_BUTTON).click();
  await expect.element(page.getByText('Limit short: cancelled')).toBeVisible();
  expect(await perps().getOpenOrders()).toEqual([]);
});

it("shows the price that is sent, even if it was typed before the market's rules were known", async () => {
  await openMarket('ETH');
  const resting = { symbol: 'ETH', isBuy: true, size: '0.1', price: '2005', orderType: 'limit' } as const;
  expect(await perps().placeOrder(resting)).toMatchObject({ success: true });
  const [placed] = await perps().getOpenOrders();
  const getMarkets = perps().getMarkets.bind(perps());
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(perps(), 'getMarkets').mockImplementation((params) => isAnswered.then(() => getMarkets(params)));
  onTestFinished(() => void vi.restoreAllMocks());
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.ORDER_DETAILS, params: { order: placed } });
  await at(`${details.EDIT_BUTTON}-price`).click();
  await at(amount.key('delete')).click();
  await type('6.278');
  answer();
  await expect.element(at(`${details.EDIT_PRICE_SHEET}-confirm`)).toBeEnabled();
  await expect.element(at(`${details.EDIT_PRICE_SHEET}-value`)).toHaveTextContent(/2,?006\.3$/);
  await at(amount.key('delete')).click();
  await type('4');
  await at(`${details.EDIT_PRICE_SHEET}-confirm`).click();
  await expect.element(page.getByText('Order changed')).toBeVisible();
  expect(await perps().getOpenOrders()).toMatchObject([{ price: '2006.4' }]);
  await perps().cancelOrders({ cancelAll: true });
});

it("keeps an order's page open, with cancelling disabled, while the order is replaced", async () => {
  await openMarket('ETH');
  const resting = { symbol: 'ETH', isBuy: true, size: '0.1', price: '2005', orderType: 'limit' } as const;
  expect(await perps().placeOrder(resting)).toMatchObject({ success: true });
  const [placed] = await perps().getOpenOrders();
  let answer = () => {};
  const isAnswered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.spyOn(perps(), 'editOrder').mockImplementation(async ({ orderId, newOrder }) => {
    await perps().cancelOrder({ orderId, symbol: newOrder.symbol });
    await isAnswered;
    return perps().placeOrder(newOrder);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.ORDER_DETAILS, params: { order: placed } });
  await at(`${details.EDIT_BUTTON}-price`).click();
  await at(amount.key('delete')).click();
  await type('6');
  await at(`${details.EDIT_PRICE_SHEET}-confirm`).click();
  await expect.poll(() => perps().getOpenOrders()).toEqual([]);
  // The screen updates its orders twice a second.
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  await expect.element(at(details.CANCEL_BUTTON)).toBeDisabled();
  answer();
  await expect.element(page.getByText('Order changed')).toBeVisible();
  await perps().cancelOrders({ cancelAll: true });
});

it('blocks an invalid order, explains why, and keeps the form', async () => {
  await openMarket('ETH');
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
  const obstacle = at(order.OBSTACLE);
  const enter = async (digits: string) => {
    await type(digits);
    await at(amount.CONTINUE_BUTTON).click();
  };
  await enter('9');
  await expect.element(obstacle).toHaveTextContent('Orders start at $10.');
  await at(order.AMOUNT).click();
  await enter('000');
  await expect.element(obstacle).toHaveTextContent(/^This takes 3000.00 dollars, and 9[\d.]+ are available/);
  await at(order.MAX).click();
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Long ETH at 3x');
  const most = at(order.AMOUNT).element().textContent ?? '';
  await exchange('capOpenInterest', { coin: 'ETH', isCapped: true });
  await expect.element(obstacle).toHaveTextContent('This market is full');
  await exchange('capOpenInterest', { coin: 'ETH', isCapped: false });
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();

  await control.setScenario('hyperliquid', 'down');
  await control.run('world', 'dropSockets', { of: 'hyperliquid' });
  await expect.element(obstacle).toHaveTextContent('There is no live price right now');
  await expect.element(at(order.PLACE_BUTTON)).toBeDisabled();
  await expect.element(at(order.AMOUNT)).toHaveTextContent(most);
  await control.setScenario('hyperliquid', 'normal');
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();

  // The exchange accepts the largest amount that the form offers.
  await at(order.PLACE_BUTTON).click();
  await expect.element(page.getByText('Order filled')).toBeVisible();
  await perps().closePosition({ symbol: 'ETH' });

  await at(buttons.LONG).click();
  await expect.element(at(order.AMOUNT)).toBeVisible();
  await selectNewAccount();
  await expect.element(at(order.AMOUNT)).not.toBeInTheDocument();

  perps().setBlockedRegionList(['US'], 'remote');
  await expect.poll(() => perps().state.isEligible).toBe(false);
  await at(buttons.SHORT).click();
  await expect.element(page.getByText('Perps cannot be traded from where you are')).toBeVisible();
});

it("explains that a market's rules are missing, and trades once the exchange sends them", async () => {
  const failDex = (isFailing: boolean) => exchange('failDex', { dex: 'xyz', isFailing });
  onTestFinished(async () => void (await failDex(false)));
  await failDex(true);
  await openMarket('xyz:TSLA');
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $');
  await type('60');
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.OBSTACLE)).toHaveTextContent('has not told the rules of this market');
  await expect.element(at(order.PLACE_BUTTON)).toBeDisabled();
  await at(order.TYPE_BUTTON).click();
  await at(`${order.TYPE_OPTION}limit`).click();
  await at(order.LIMIT_PRICE).click();
  await type('100');
  await expect.element(at(`${order.LIMIT_PRICE_SHEET}-confirm`)).toBeDisabled();
  // The price is not marked as wrong, since only the rules are missing.
  const colorOf = (text: string) => getComputedStyle(page.getByText(text, { exact: true }).last().element()).color;
  expect(colorOf('$100')).toBe(colorOf('7'));
  await failDex(false);
  // Retries are up to half a minute apart.
  await at(`${order.LIMIT_PRICE_SHEET}-confirm`).click({ timeout: 60_000 });
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
});

it('closes part of a position in a market that is no longer offered', async () => {
  await openMarket('ETH');
  const held = { symbol: 'xyz:SP500', isBuy: true, size: '0.02', orderType: 'market', currentPrice: 5921.4 } as const;
  expect(await perps().placeOrder(held)).toMatchObject({ success: true });
  const position = await readPosition(held.symbol);
  const readMarkets = perps().getMarkets.bind(perps());
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const asked = vi.spyOn(perps(), 'getMarkets').mockImplementation((input) => answered.then(() => readMarkets(input)));
  onTestFinished(() => asked.mockRestore());
  NavigationHolder.navigation?.navigate(PERPS.ROOT, {
    screen: PERPS.CLOSE_POSITION,
    params: { position, initialPercent: 50 },
  });
  await expect.element(at(close.RECEIVE)).toHaveTextContent('$');
  await expect.element(at(close.CONFIRM_BUTTON)).toBeDisabled();
  // This error is only for an exchange that failed to answer, not for one that is slow.
  await expect.element(page.getByText('has not told the rules')).not.toBeInTheDocument();
  answer();
  await at(close.CONFIRM_BUTTON).click();
  await expect.element(page.getByText('Position closed in part')).toBeVisible();
  expect(await readPosition(held.symbol)).toMatchObject({ size: '0.01' });
  await perps().closePosition({ symbol: held.symbol });
});

it('changes no position when the account is switched just before the button is pressed', async () => {
  await openMarket('ETH');
  const { AccountsController, AccountTreeController } = Engine.context;
  const hold = async (size: string) => {
    await selectNewAccount();
    const { address: wallet } = AccountsController.getSelectedAccount();
    await exchange('credit', { wallet, dollars: '1000' });
    const order = { symbol: 'ETH', isBuy: true, size, orderType: 'market', leverage: 3, currentPrice: 2500 } as const;
    expect(await perps().placeOrder(order)).toMatchObject({ success: true });
    const group = AccountTreeController.getSelectedAccountGroup();
    return () => group && AccountTreeController.setSelectedAccountGroup(group);
  };
  const selectOther = await hold('0.3');
  const { marginUsed } = (await readPosition('ETH'))!;
  const selectOwn = await hold('0.2');
  const { CLOSE, EXITS, FLIP_CONFIRM, MARGIN, MARGIN_SHEET, MODIFY, MODIFY_SHEET } = buttons;
  for (const { path, confirm, says } of [
    { path: [CLOSE], confirm: close.CONFIRM_BUTTON, says: 'The position is still open' },
    { path: [MODIFY, `${MODIFY_SHEET}-reverse`], confirm: FLIP_CONFIRM, says: 'Your position is as it was' },
    {
      path: [MARGIN, `${MARGIN_SHEET}-add`, amount.percent(25)],
      confirm: `${MARGIN_SHEET}-amount-confirm`,
      says: 'The margin is as it was',
    },
    {
      path: [EXITS, `${tpsl.PRESET}25`],
      confirm: tpsl.CONFIRM_BUTTON,
      says: 'Take profit and stop loss are as they were',
    },
  ]) {
    selectOwn();
    await expect.element(at(market.POSITION)).toHaveTextContent('0.2 ETH');
    for (const testId of path) await at(testId).click();
    await expect.element(at(confirm)).toBeEnabled();
    const button = at(confirm).element() as HTMLElement;
    selectOther();
    button.click();
    await expect.element(page.getByText(says)).toBeVisible();
    expect(await readPosition('ETH')).toMatchObject({ size: '0.3', marginUsed, takeProfitCount: 0 });
  }

  // Closing all positions must not affect the other account either.
  selectOwn();
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.POSITIONS });
  await at(positions.CLOSE_ALL_BUTTON).click();
  await expect.element(at(positions.CLOSE_ALL_CONFIRM)).toBeEnabled();
  const closeAll = at(positions.CLOSE_ALL_CONFIRM).element() as HTMLElement;
  selectOther();
  closeAll.click();
  await expect.element(page.getByText(/^(Your positions are still open|Positions closed)$/)).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ size: '0.3' });
  await expect.element(at(positions.CLOSE_ALL_SHEET)).not.toBeInTheDocument();
});

let enter: ReturnType<typeof usePerpsTradeEntry> | undefined;
function TradeEntry() {
  enter = usePerpsTradeEntry();
  return null;
}

it('ignores an action when the account is switched during the region check', async () => {
  await renderFeature({ home: TradeEntry, provider: AccessRestrictedProvider }, testWallets.funded);
  const { AccountTreeController } = Engine.context;
  const other = AccountTreeController.getSelectedAccountGroup();
  await selectNewAccount();
  const act = vi.fn();
  // Trading is not allowed until the region list has loaded.
  await expect.poll(() => enter?.('trade_action', act).then(() => act.mock.calls.length)).toBe(1);
  const entering = enter?.('trade_action', act);
  if (other) AccountTreeController.setSelectedAccountGroup(other);
  await entering;
  expect(act).toHaveBeenCalledOnce();
});

it('withdraws money, but no less than the fee', async () => {
  await openMarket('ETH');
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  // With doubled text size, the lowest row of keys must still be visible.
  document.documentElement.style.fontSize = '32px';
  await at(home.WITHDRAW_BUTTON).click();
  await expect.element(at(amount.key('0'))).toBeInViewport({ ratio: 0.5 });
  document.documentElement.style.fontSize = '';

  // "100%" also includes money that arrives while the sheet is open.
  await at(amount.percent(100)).click();
  await exchange('credit', { wallet: testWallets.funded.addresses[0], dollars: '3' });
  const held = Number((await perps().getAccountState()).withdrawableBalance);
  const readEntered = () => at(`${home.WITHDRAW_SHEET}-value`).element().textContent?.replace(/[$,]/g, '') ?? '';
  await expect.poll(() => Number(readEntered())).toBeCloseTo(held, 0);
  while (readEntered() !== '0') await at(amount.key('delete')).click();

  await type('1');
  await expect.element(page.getByText('Withdrawals start at $1.01')).toBeVisible();
  await type('00');
  const before = Number((await perps().getAccountState()).totalBalance);
  await pressTwice(`${home.WITHDRAW_SHEET}-confirm`);
  await Promise.all([
    expect.element(page.getByText('Withdrawal sent')).toBeVisible(),
    expect.element(at(home.PROGRESS)).toHaveTextContent('$100 is on its way to your wallet.'),
  ]);
  const read = async () => Number((await perps().getAccountState()).totalBalance);
  await expect.poll(read).toBeCloseTo(before - 100, 2);
  await expect.element(at(home.PROGRESS)).not.toBeInTheDocument();

  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.TRANSACTIONS });
  await at(`${history.TAB}money`).click();
  await expect.element(page.getByText('Withdrew 99 USDC')).toBeVisible();

  onTestFinished(async () => void (await control.setScenario('hyperliquid', 'normal')));
  await control.setScenario('hyperliquid', 'held');
  const assetId = HYPERLIQUID_ASSET_CONFIGS.usdc!.mainnet;
  for (const dollars of ['50', '60']) await perps().withdraw({ assetId, amount: dollars });
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await expect.element(at(home.PROGRESS)).toHaveTextContent('$110 is on its way to your wallet.');
});

const { fetch: send } = window;

/** Holds the exchange's answers to all orders and transfers. Returns the function that lets them through. */
function holdAnswers(): () => void {
  let answer = () => {};
  const answered = new Promise<void>((resolve) => {
    answer = resolve;
  });
  const held = vi.spyOn(window, 'fetch').mockImplementation(async (...request) => {
    if (String(request[1]?.body).includes('"action":')) await answered;
    return send(...request);
  });
  onTestFinished(() => held.mockRestore());
  return answer;
}

async function selectTrader() {
  await selectNewAccount();
  const { address: wallet } = Engine.context.AccountsController.getSelectedAccount();
  await exchange('credit', { wallet, dollars: '1000' });
}

it('places an order once for each time that the user asks for it, also on a slow line', async () => {
  await openMarket('ETH');
  await selectTrader();
  const answer = holdAnswers();
  const enter = async () => {
    await at(buttons.LONG).click();
    await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
    await type('100');
    await at(amount.CONTINUE_BUTTON).click();
    await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  };
  await enter();
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Long ETH at 3x');
  await at(order.PLACE_BUTTON).click();
  NavigationHolder.navigation?.goBack();
  await expect.element(at(order.ON_ITS_WAY)).toHaveTextContent('Your order for 0.04 ETH is on its way.');
  await setPrice(2501);
  // The form is empty, as that order has been sent.
  await enter();
  await expect.element(at(order.ON_ITS_WAY)).toHaveTextContent('Your order for 0.04 ETH is on its way.');
  await expect.element(at(order.PLACE_BUTTON)).toHaveTextContent('Place another');
  await pressTwice(order.PLACE_BUTTON);
  answer();
  await expect.poll(async () => Number((await readPosition('ETH'))?.size)).toBeCloseTo(0.08, 3);
  await expect.element(at(order.ON_ITS_WAY)).not.toBeInTheDocument();
  await expect.element(at(order.CONTAINER)).not.toBeInTheDocument();
  expect(Number((await readPosition('ETH'))?.size)).toBeCloseTo(0.08, 3);
});

it('keeps a refused order in the form, also for a user who has left, but not for another account', async () => {
  await openMarket('ETH');
  await selectTrader();
  const answer = holdAnswers();
  await exchange('refuseElement', { index: 0, error: 'The exchange is busy' });
  await at(buttons.LONG).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
  await type('100');
  await at(amount.CONTINUE_BUTTON).click();
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  await at(order.PLACE_BUTTON).click();
  NavigationHolder.navigation?.goBack();
  answer();
  await expect.element(page.getByText('Nothing was ordered')).toBeVisible();
  await at(buttons.LONG).click();
  await expect.element(at(order.AMOUNT)).toHaveTextContent('$100');
  await selectTrader();
  await expect.element(at(order.AMOUNT)).not.toBeInTheDocument();
  await at(buttons.LONG).click();
  await expect.element(at(order.AMOUNT)).toHaveTextContent('$0');
});

it('says that a refused order with a new leverage has moved money into a position that had lost margin', async () => {
  await openMarket('ETH');
  await selectTrader();
  const bought = { symbol: 'ETH', isBuy: true, size: '0.4', orderType: 'market', leverage: 3 } as const;
  expect(await perps().placeOrder(bought)).toMatchObject({ success: true });
  await setPrice(2000);
  const before = Number((await readPosition('ETH'))?.marginUsed);
  const wish = { trader: readTrader(), direction: 'long', type: 'market', amount: '100', leverage: 5 };
  perps().savePendingTradeConfiguration('ETH', wish);
  await exchange('refuseElement', { index: 0, error: 'The exchange is busy' });
  await at(buttons.LONG).click();
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  await at(order.PLACE_BUTTON).click();
  await expect.element(page.getByText(/But the position already has the new leverage/)).toBeVisible();
  expect(Number((await readPosition('ETH'))?.marginUsed)).toBeGreaterThan(before + 10);
});

it('adds margin, closes half and withdraws money a second time before the first time was answered', async () => {
  await openMarket('ETH');
  await selectTrader();
  const long = { symbol: 'ETH', isBuy: true, size: '0.1', orderType: 'market', leverage: 3 } as const;
  expect(await perps().placeOrder(long)).toMatchObject({ success: true });
  const confirmTwice = async (path: readonly string[], confirm: string, typed = '20') => {
    const answer = holdAnswers();
    for (const _turn of [1, 2]) {
      for (const testId of path) await at(testId).click();
      await type(typed);
      await at(confirm).click();
      await expect.element(at(confirm)).not.toBeInTheDocument();
    }
    answer();
  };

  const { marginUsed } = (await readPosition('ETH'))!;
  const { MARGIN, MARGIN_SHEET, MODIFY, MODIFY_SHEET } = buttons;
  await confirmTwice([MARGIN, `${MARGIN_SHEET}-add`], `${MARGIN_SHEET}-amount-confirm`);
  const readAdded = async () => Number((await readPosition('ETH'))?.marginUsed) - Number(marginUsed);
  await expect.poll(readAdded).toBeCloseTo(40, 0);
  await confirmTwice([MODIFY, `${MODIFY_SHEET}-reduce`], close.CONFIRM_BUTTON, '');
  await expect.poll(() => readPosition('ETH')).toBeUndefined();

  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  const readTotal = async () => Number((await perps().getAccountState()).totalBalance);
  const before = await readTotal();
  await confirmTwice([home.WITHDRAW_BUTTON], `${home.WITHDRAW_SHEET}-confirm`);
  await expect.poll(async () => before - (await readTotal())).toBeCloseTo(40, 0);
});

it('shows and offers no more money than the exchange would pay out', async () => {
  await openMarket('ETH');
  await selectNewAccount();
  const { address: wallet } = Engine.context.AccountsController.getSelectedAccount();
  await exchange('credit', { wallet, dollars: '500.006' });
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await expect.element(at(home.BALANCE)).toHaveTextContent(/\$500\.00.*Available\$500\.00/);
  await at(home.WITHDRAW_BUTTON).click();
  await expect.element(page.getByText(/^Up to \$500(\.00)?,/)).toBeVisible();
  await type('500.01');
  await expect.element(page.getByText(/^Only \$500(\.00)? can be withdrawn/)).toBeVisible();
});

it('withdraws nothing from an account selected after the amount was entered', async () => {
  await openMarket('ETH');
  NavigationHolder.navigation?.navigate(PERPS.ROOT, { screen: PERPS.HOME });
  await at(home.WITHDRAW_BUTTON).click();
  await type('77');
  await selectNewAccount();
  const { address } = Engine.context.AccountsController.getSelectedAccount();
  await exchange('credit', { wallet: address, dollars: '500' });
  const { totalBalance } = await perps().getAccountState();
  await at(`${home.WITHDRAW_SHEET}-confirm`).click();
  await expect.element(page.getByText(/^Another account or network was chosen/)).toBeVisible();
  expect(await perps().getAccountState()).toMatchObject({ totalBalance });
});

it.each([
  { symbol: 'DOGS', coins: 'DOGS' },
  { symbol: 'xyz:TSLA', coins: 'TSLA' },
])('trades $symbol by its own rules', async ({ symbol, coins }) => {
  await openMarket(symbol);
  await at(buttons.SHORT).click();
  await expect.element(at(order.MAX)).toHaveTextContent('Up to $');
  await type('60');
  await at(amount.CONTINUE_BUTTON).click();
  await at(order.EXITS).click();
  await at(`${tpsl.PRESET}10`).click();
  await at(`${tpsl.PRESET}-25`).click();
  await at(tpsl.CONFIRM_BUTTON).click();
  await expect.element(at(order.EXITS)).toHaveTextContent('TP 10%, SL 25%');
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  const size = at(order.SIZE).element().textContent?.replace(` ${coins}`, '');
  await at(order.PLACE_BUTTON).click();
  await expect.element(page.getByText('Order filled')).toBeVisible();
  const position = await readPosition(symbol);
  expect(Number(position?.size)).toBe(-Number(size));
  const entry = Number(position?.entryPrice);
  expect(Number(position?.takeProfitPrice) / entry).toBeCloseTo(1 - 0.1 / 3, 2);
  expect(Number(position?.stopLossPrice) / entry).toBeCloseTo(1 + 0.25 / 3, 2);
  await perps().closePosition({ symbol });
});

it('reports a partly filled order, and one whose stop loss was refused', async () => {
  await openMarket('ETH');
  onTestFinished(async () => {
    await exchange('thinBook', { coin: 'ETH' });
  });
  const place = async () => {
    await at(buttons.LONG).click();
    await expect.element(at(order.MAX)).toHaveTextContent('Up to $2');
    await type('500');
    await at(amount.CONTINUE_BUTTON).click();
    await at(order.EXITS).click();
    await at(`${tpsl.PRESET}-25`).click();
    await at(tpsl.CONFIRM_BUTTON).click();
    await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
    await at(order.PLACE_BUTTON).click();
  };
  await exchange('refuseElement', { index: 1, error: 'Invalid TP/SL price. asset=1' });
  await place();
  await expect.element(page.getByText('The price has already passed your take profit or stop loss')).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ size: '0.2', stopLossCount: 0 });
  await perps().closePosition({ symbol: 'ETH' });

  await exchange('thinBook', { coin: 'ETH', size: '0.05' });
  await place();
  await expect.element(page.getByText(/^Only .* of 0.2 ETH/)).toBeVisible();
  await exchange('thinBook', { coin: 'ETH' });
  await perps().closePosition({ symbol: 'ETH' });
});

it('does not call a position open or an order standing that has just ended', async () => {
  const { fetch } = window;
  let onAction: (() => unknown) | undefined;
  vi.spyOn(window, 'fetch').mockImplementation(async (...request) => {
    if (String(request[1]?.body).includes('"action":')) await onAction?.();
    return fetch(...request);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await openMarket('ETH');
  const open = { symbol: 'ETH', isBuy: true, size: '0.1', leverage: 3 } as const;
  await perps().placeOrder({ ...open, orderType: 'market', stopLossPrice: '2400' });
  await at(buttons.CLOSE).click();
  await expect.element(at(close.CONFIRM_BUTTON)).toBeEnabled();
  onAction = () => setPrice(2390);
  await at(close.CONFIRM_BUTTON).click();
  await expect
    .element(page.getByTestId('toast'))
    .toHaveTextContent(/^There is no position that this order could reduce/);

  onAction = undefined;
  const { orderId } = await perps().placeOrder({ ...open, orderType: 'limit', price: '2000' });
  await page.getByTestId(`perps-order-row-${orderId}`).click();
  onAction = () => setPrice(1990);
  await at(details.CANCEL_BUTTON).click();
  await expect.element(page.getByTestId('toast')).toHaveTextContent(/^This is no longer open/);
  onAction = undefined;
  // The app may not know the low price yet, and a sale at its older price would not be filled.
  await setPrice(2500);
  expect(await perps().closePosition({ symbol: 'ETH' })).toMatchObject({ success: true });
});

it('adds to a position without the take profit and stop loss of an earlier form, which this screen does not show', async () => {
  await openMarket('ETH');
  const open = {
    symbol: 'ETH',
    isBuy: true,
    size: '0.1',
    orderType: 'market',
    leverage: 3,
    stopLossPrice: '2000',
  } as const;
  expect(await perps().placeOrder(open)).toMatchObject({ success: true });
  const left = { trader: readTrader(), direction: 'long', amount: '500', stopLossPrice: '2200' };
  perps().savePendingTradeConfiguration('ETH', left);
  await at(buttons.MODIFY).click();
  await at(`${buttons.MODIFY_SHEET}-increase`).click();
  await expect.element(at(order.PLACE_BUTTON)).toBeEnabled();
  await at(order.PLACE_BUTTON).click();
  await expect.poll(async () => (await readPosition('ETH'))?.size).toBe('0.3');
  expect(await readPosition('ETH')).toMatchObject({ stopLossCount: 1 });
  await perps().closePosition({ symbol: 'ETH' });
});

it('suggests a stop loss for an unprotected position, and reports a liquidation', async () => {
  // The suggestion only appears after two minutes.
  const { setTimeout } = window;
  vi.spyOn(window, 'setTimeout').mockImplementation(((act: () => void, ms?: number) =>
    setTimeout(act, ms === STOP_LOSS_PROMPT_CONFIG.PositionMinAgeMs ? 0 : ms)) as typeof setTimeout);
  onTestFinished(() => void vi.restoreAllMocks());
  await openMarket('ETH');
  const open = {
    symbol: 'ETH',
    isBuy: true,
    size: '0.1',
    orderType: 'market',
    currentPrice: 2500,
    leverage: 10,
  } as const;
  expect(await perps().placeOrder(open)).toMatchObject({ success: true });
  const offer = page.getByTestId('perps-stop-loss-prompt');
  await expect.element(offer).toHaveTextContent('One at $2,375');

  // The stop loss must not be set for an account selected just before the press.
  const { AccountsController, AccountTreeController } = Engine.context;
  const own = AccountTreeController.getSelectedAccountGroup();
  await selectNewAccount();
  const other = AccountTreeController.getSelectedAccountGroup();
  await exchange('credit', { wallet: AccountsController.getSelectedAccount().address, dollars: '1000' });
  expect(await perps().placeOrder({ ...open, leverage: 5 })).toMatchObject({ success: true });
  if (own) AccountTreeController.setSelectedAccountGroup(own);
  await expect.element(offer).toHaveTextContent('One at $2,375');
  const button = offer.getByRole('button').element() as HTMLElement;
  if (other) AccountTreeController.setSelectedAccountGroup(other);
  button.click();
  await expect.element(page.getByText(/^Take profit and stop loss are/)).toBeVisible();
  expect(await readPosition('ETH')).toMatchObject({ stopLossCount: 0 });
  if (own) AccountTreeController.setSelectedAccountGroup(own);

  await expect.element(offer).toHaveTextContent('One at $2,375');
  await offer.getByRole('button').click();
  await expect.element(page.getByText('Your stop loss is set.')).toBeVisible();
  expect(Number((await readPosition('ETH'))?.stopLossPrice)).toBeCloseTo(2375, 0);
  await perps().closePosition({ symbol: 'ETH' });

  await perps().placeOrder(open);
  await expect.poll(async () => (await readPosition('ETH'))?.size).toBe('0.1');
  await setPrice(2000);
  await expect.element(page.getByText('Your ETH position was liquidated')).toBeVisible();
  expect(await readPosition('ETH')).toBeUndefined();
});
