import { expect, it } from 'vitest';
import {
  formatPrivateVornAmount,
  formatPrivateYieldValue,
  privatePointsToVornRaw,
  vornInputToPointsRaw,
} from './private-point-amounts';

const ONE = 10n ** 18n;

it.each([
  ['1', '1', undefined, '0.000000000000000001 VORN'],
  ['0', '1', undefined, '0 VORN'],
  [String(-ONE), '3', undefined, '−0.33333333 VORN'],
  [String(ONE), '2.', undefined, '0.5 VORN'],
  [String(ONE / 4n), '1', 0, '0.25 VORN'],
  [String(ONE), '0', undefined, '-- VORN'],
  [String(ONE), '1e3', undefined, '-- VORN'],
  [String(ONE), '.5', undefined, '-- VORN'],
  [String(ONE), `0.${'1'.repeat(19)}`, undefined, '-- VORN'],
  [undefined, '1', undefined, '-- VORN'],
])('%s points at %s are written with %s digits as %s', (points, price, digits, text) => {
  expect(formatPrivateVornAmount(points, price, digits)).toBe(text);
});

it('rounds up the points for an amount of VORN', () => {
  expect(vornInputToPointsRaw('0.000000000000000001', '0.5')).toBe('1');
  expect(vornInputToPointsRaw('1', '0.000000000000000001')).toBe('1');
  expect(vornInputToPointsRaw('0', '1')).toBeUndefined();
  expect(privatePointsToVornRaw(String(2n ** 256n), '1')).toBeUndefined();
});

it.each([
  [String(ONE), '1 U'],
  ['-2500000000000000000', '−2.5 U'],
  ['123456789', '0.000000000123456789 U'],
  ['0', '0 U'],
  [undefined, '-- U'],
])('%s is %s', (value, text) => {
  expect(formatPrivateYieldValue(value)).toBe(text);
});
