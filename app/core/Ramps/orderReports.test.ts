/*
 * Runs status changes through the toast and metrics handlers against a real store, and checks
 * which notices and events come out. Only the analytics call is mocked, so the marks, contexts and
 * notices are those the app itself would keep. Most cases use the same order in different forms,
 * to show that its end is reported once.
 */
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { markTerminalOrderAnalyticsEmittedEntry } from '~/actions/terminalOrderAnalytics';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { createStore } from '~/store/createStore';
import { analytics } from '~/util/analytics';
import {
  emitOrderConfirmedAnalyticsFromCallback,
  emitTerminalOrderAnalyticsFromCallback,
  getHeadlessOrderContext,
  handleOrderStatusChangedForMetrics,
  handleOrderStatusChangedForNotifications,
  reportMissedEnds,
  resetOrderToasts,
  resetTerminalOrderAnalytics,
  setHeadlessOrderContext,
} from '.';

const { Precreated, Created, Pending, Completed, Failed, Cancelled, IdExpired } = RampsOrderStatus;
/**
 * The long form of `a-1`; both must lead to the same mark, context and notice.
 */
const LONG_ID = '/providers/harbourpay/orders/a-1';
const track = vi.spyOn(analytics, 'trackEvent').mockReturnValue();
/**
 * Flattens each call into one object, so a test can match the event's name and its properties
 * together.
 */
const tracked = () => track.mock.calls.map(([{ name, properties }]) => ({ name, ...properties }));
const shown = () => ReduxService.store.getState().notification.notifications;

/**
 * With these amounts the derived exchange rate is exactly 1. `createdAt: 1` is far older than the
 * limit for reports at start, so tests of those must set a recent time.
 */
function orderOf(status: RampsOrderStatus, changes: Partial<RampsOrder> = {}): RampsOrder {
  return {
    providerOrderId: 'a-1',
    walletAddress: '0x1',
    status,
    orderType: 'buy',
    createdAt: 1,
    cryptoAmount: '97.5',
    cryptoCurrency: { symbol: 'LUSD' },
    fiatAmount: 100,
    totalFeesFiat: 2.5,
    ...changes,
  };
}

function change(previousStatus: RampsOrderStatus, status: RampsOrderStatus, changes?: Partial<RampsOrder>) {
  const event = { order: orderOf(status, changes), previousStatus };
  // Notifications go first, because the metrics handler deletes the headless context that the
  // check for an unused purchase reads.
  handleOrderStatusChangedForNotifications(event);
  handleOrderStatusChangedForMetrics(event);
}

beforeEach(() => {
  // The tests reuse the id `a-1`, so a mark or notice left by one test would suppress or alter the
  // result of the next.
  ReduxService.store = createStore();
  resetTerminalOrderAnalytics();
  resetOrderToasts();
  track.mockClear();
});

it('reports the end of an order once, whatever path and id it comes by', () => {
  change(Precreated, Created);
  expect(shown()).toEqual([]);
  change(Created, Pending);
  change(Pending, Completed);
  // The same end again, first under the long id and then through the callback path. Neither may
  // add an event.
  change(Pending, Completed, { providerOrderId: LONG_ID });
  emitTerminalOrderAnalyticsFromCallback(orderOf(Completed, { id: LONG_ID }));
  // `toMatchObject` also compares the length of an array, so this proves that a single notice is
  // left.
  expect(shown()).toMatchObject([{ title: 'Order completed', description: '97.5 LUSD' }]);
  expect(tracked()).toMatchObject([
    { name: 'Ramps Transaction Completed', exchange_rate: 1, amount_destination: 97.5 },
  ]);
});

it('shows no notice above the page of the same order', () => {
  const open = (orderId: string) => {
    const route = { name: RouteNames.RAMP.RAMPS_ORDER_DETAILS, params: { orderId } };
    NavigationHolder.navigation = { getCurrentRoute: () => route } as NavigationReference;
  };
  // Runs even if an expectation fails, so the faked route cannot hide notices in later tests.
  onTestFinished(() => {
    NavigationHolder.navigation = undefined;
  });
  // The page is opened with the long id while the order carries the short one, so the comparison
  // must not depend on the form.
  open(LONG_ID);
  change(Created, Pending);
  expect(shown()).toEqual([]);
  open('another');
  change(Pending, Completed);
  expect(shown()).toMatchObject([{ title: 'Order completed' }]);
});

it('remembers what an earlier run has reported', () => {
  // Puts the mark straight into the store, as if it had been there since the start, instead of
  // reporting an end in this run.
  ReduxService.store.dispatch(markTerminalOrderAnalyticsEmittedEntry('a-1'));
  change(Pending, Failed);
  expect(tracked()).toEqual([]);
});

it('reports at the next start, once, what a killed app had not reported', () => {
  // The status doubles as the id, so that the two orders do not share a mark.
  const orders = [Completed, Pending].map((status) =>
    orderOf(status, { createdAt: Date.now(), providerOrderId: status }),
  );
  reportMissedEnds(orders);
  // Nothing is added this time: the completed order is marked, the pending one has not ended, and
  // the failed one is too old.
  reportMissedEnds([...orders, orderOf(Failed, { createdAt: 1 })]);
  expect(tracked()).toMatchObject([{ name: 'Ramps Transaction Completed' }]);
});

it.each([
  { status: Failed, name: 'Ramps Transaction Failed', type: 'HEADLESS' },
  { status: IdExpired, name: 'Ramps Transaction Failed', type: 'HEADLESS' },
  { status: Cancelled, name: 'Ramps Transaction Cancelled', type: 'UNIFIED_BUY_2' },
])('a purchase without the buy screens that ends as $status is reported and forgotten', ({ status, name, type }) => {
  setHeadlessOrderContext(LONG_ID, { rampSurface: 'money_account', region: 'us-ny' });
  change(Created, Pending);
  // A change that does not end the order must leave its context in place.
  expect(getHeadlessOrderContext('a-1')).toEqual({ rampSurface: 'money_account', region: 'us-ny' });
  change(Pending, status);
  expect(tracked()).toMatchObject([{ name, ramp_type: type }]);
  expect(getHeadlessOrderContext('a-1')).toBeUndefined();
});

it('an order whose page returns to the app is confirmed while it is pending, and reported when it has ended', () => {
  // Each function ignores the other's case: an ended order is not confirmed, and a pending one is
  // not reported as ended.
  emitOrderConfirmedAnalyticsFromCallback(orderOf(Failed), { rampType: 'HEADLESS' });
  emitTerminalOrderAnalyticsFromCallback(orderOf(Pending));
  expect(tracked()).toEqual([]);
  // Covers two edges: an amount of 0 must not cause a division by zero, and an empty region stays
  // an empty country.
  emitOrderConfirmedAnalyticsFromCallback(orderOf(Pending, { cryptoAmount: 0 }), { rampType: 'HEADLESS', region: '' });
  expect(tracked()).toMatchObject([{ name: 'Ramps Transaction Confirmed', exchange_rate: 0, country: '' }]);
});
