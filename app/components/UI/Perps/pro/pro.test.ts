import type { PerpsOrder, PerpsPosition } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import { finalizeNumericTextInput, normalizeNumericTextInput } from './numericInput';
import { sortProOrders, sortProPositions } from './proSorting';
import { getReduceOnlyPositionError, validateReduceOnlyOrder } from './reduceOnly';

it('allows a reduce-only order neither to open, enlarge nor flip a position', () => {
  const long = { size: '1.5' };
  const check = (direction: 'long' | 'short', orderSize: string, position?: { size: string }) =>
    validateReduceOnlyOrder({ reduceOnly: true, direction, orderSize, position });
  expect(check('short', '1.5', long)).toEqual({ isValid: true, isFullClose: true });
  expect(check('short', '1.50000000001', long)).toEqual({ isValid: true, isFullClose: true });
  expect(check('short', '0.5', long)).toEqual({ isValid: true, isFullClose: false });
  expect(check('short', '1.50001', long).errorCode).toBe('too_large');
  expect(check('long', '0.5', long).errorCode).toBe('wrong_side');
  expect(check('long', '0.5', { size: '-2' }).isValid).toBe(true);
  expect(check('short', '1', undefined).errorCode).toBe('no_position');
  expect(check('short', '1', { size: '0' }).errorCode).toBe('no_position');
  expect(getReduceOnlyPositionError({ reduceOnly: false, direction: 'long', position: undefined })).toBeUndefined();
});

it('sorts by the chosen field, and keeps equal rows in a fixed order', () => {
  const positions = [
    { symbol: 'ETH', positionValue: 'abc', unrealizedPnl: '5' },
    { symbol: 'BTC', positionValue: '1500', unrealizedPnl: '5' },
    { symbol: 'SOL', positionValue: '200', unrealizedPnl: '-7' },
  ] as PerpsPosition[];
  const list = (field: string, direction: 'asc' | 'desc') =>
    sortProPositions(positions, { field, direction }, { SOL: 0.1 }).map(({ symbol }) => symbol);
  expect(list('positionValue', 'desc')).toEqual(['BTC', 'SOL', 'ETH']);
  expect(list('unrealizedPnl', 'desc')).toEqual(['BTC', 'ETH', 'SOL']);
  expect(list('unrealizedPnl', 'asc')).toEqual(['SOL', 'BTC', 'ETH']);
  expect(list('fundingRate', 'desc')[0]).toBe('SOL');

  const orders = [
    { orderId: '1', size: '0.5', originalSize: '2', price: '10', orderType: 'limit', timestamp: 5 },
    { orderId: '2', size: '-3', originalSize: '', price: '0', orderType: 'market' },
  ] as PerpsOrder[];
  const listOrders = (field: string, direction: 'asc' | 'desc') =>
    sortProOrders(orders, { field, direction }).map(({ orderId }) => orderId);
  expect(listOrders('size', 'desc')).toEqual(['2', '1']);
  expect(listOrders('orderValue', 'desc')).toEqual(['1', '2']);
  expect(listOrders('time', 'asc')).toEqual(['2', '1']);
});

it('accepts only unambiguous numbers', () => {
  const type = (typed: string, previous: string, decimals = 4) => normalizeNumericTextInput(typed, previous, decimals);
  expect(type('1,', '1')).toEqual({ ok: true, value: '1.' });
  expect(type('1,234', '1,23')).toEqual({ ok: true, value: '1.234' });
  expect(type('.', '')).toEqual({ ok: true, value: '0.' });
  for (const typed of ['1,234', '1,234.5', '-5', '1e5', '12.34567'])
    expect(type(typed, ''), typed).toEqual({ ok: false });
  expect(type('1.', '1', 0)).toEqual({ ok: false });
  expect(['1.', '0.50', '100', '1.050'].map(finalizeNumericTextInput)).toEqual(['1', '0.5', '100', '1.05']);
});
