/*
 * Checks when traces end as live data and controller answers arrive in different orders. The tests
 * drive the real trace functions and read the outcome from the completion log, which a spy turns
 * into short entries such as `Edit done`. The trace code keeps its state in the module, so it is
 * cleared before each test.
 */
import type { PerpsPosition } from '@nembra/perps-controller';
import { beforeEach, expect, it, vi } from 'vitest';
import { DevLogger } from '~/util/logger';
import {
  acceptPerpsCufRequest,
  armPerpsPlaceOrderCuf,
  clearPendingPerpsCufTraces,
  handlePerpsCufOrdersDelivered,
  handlePerpsCufPositionsDelivered,
  startPerpsCufTrace,
  waitForPerpsPlaceOrderPositionRendered,
  watchPerpsCufOrderPresentOrFilled,
  watchPerpsCufOrderPriceUpdated,
} from './cufTraces';

const ended: string[] = [];
const position = (symbol: string, size: string) => ({ symbol, size, entryPrice: '1' }) as PerpsPosition;

beforeEach(() => {
  // Clearing can itself log completions for traces left by the previous test, so `ended` is
  // emptied after it.
  clearPendingPerpsCufTraces();
  ended.length = 0;
  vi.spyOn(DevLogger, 'log').mockImplementation((text) => {
    const [, name, data] = /PerpsCUF: (\w+) completed (.*)/.exec(String(text)) ?? [];
    if (name) ended.push(`${name} ${JSON.parse(data ?? '{}').reason ?? 'done'}`);
  });
});

// Prices match within a relative difference of 1e-8: 100.000000001 against 100 is about 1e-11 off,
// but 100.01 is about 1e-4 off. A missing order counts only after acceptance, when the last
// delivered orders are judged again.
it.each([
  { name: 'shows the price', orders: [{ orderId: '7', price: '100.000000001' }], late: ['Edit done'] },
  { name: 'shows another price', orders: [{ orderId: '7', price: '100.01' }], late: [] },
  { name: 'is gone', orders: [], late: ['Edit done'] },
])('an edit ends when the order $name, but never before it is accepted', ({ orders, late }) => {
  const id = startPerpsCufTrace({ name: 'Edit' });
  watchPerpsCufOrderPriceUpdated(id, '7', '100');
  handlePerpsCufOrdersDelivered(orders);
  expect(ended).toEqual([]);
  acceptPerpsCufRequest(id);
  expect(ended).toEqual(late);
});

it.each([
  { name: 'rests', deliver: () => handlePerpsCufOrdersDelivered([{ orderId: '7', price: '1' }]) },
  { name: 'is filled', deliver: () => handlePerpsCufPositionsDelivered([position('ETH', '1')]) },
])('a limit order that $name before its answer arrives is recognized', ({ deliver }) => {
  // The delivery comes before any watch exists. It is remembered, and the watch checks it as soon
  // as it is set.
  const id = startPerpsCufTrace({ name: 'Limit' });
  deliver();
  expect(ended).toEqual([]);
  watchPerpsCufOrderPresentOrFilled(id, { orderId: '7', symbol: 'ETH', position: undefined });
  expect(ended).toEqual(['Limit done']);
});

it("waits only for the latest order's position, and ignores one that existed before", async () => {
  const first = startPerpsCufTrace({ name: 'First' });
  armPerpsPlaceOrderCuf(first, 'ETH', undefined);
  const given = waitForPerpsPlaceOrderPositionRendered(1_000, first);
  const second = startPerpsCufTrace({ name: 'Second' });
  // The last argument says that the earlier position is unknown, so the first update below only
  // supplies the baseline, ETH with size 1.
  armPerpsPlaceOrderCuf(second, 'ETH', undefined, false);
  expect([await given, ended]).toEqual([undefined, ['First superseded']]);

  const awaited = waitForPerpsPlaceOrderPositionRendered(1_000, second);
  handlePerpsCufPositionsDelivered([position('ETH', '1')]);
  // ETH is now missing, which differs from the baseline, so the wait resolves with size 0.
  handlePerpsCufPositionsDelivered([position('BTC', '1')]);
  expect(await awaited).toMatchObject({ position: { symbol: 'ETH', size: '0' } });
});
