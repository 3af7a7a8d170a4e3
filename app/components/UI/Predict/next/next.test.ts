import { expect, it } from 'vitest';
import { getFeedScreen, getFeedScreenTab } from './feedScreens';
import { formatAskPrice, formatMultiplier, formatVolume, getAskPricePercent } from './format';

it.each([
  [0.345, '35¢'],
  ['0.005', '1¢'],
  ['0.0049', '0¢'],
  [0, '0¢'],
  [1.5, '150¢'],
  [1.005, '101¢'],
  [-0.01, undefined],
  ['abc', undefined],
  [undefined, undefined],
])('the price %s is shown as %s', (price, text) => {
  expect(formatAskPrice(price)).toBe(text);
});

it.each([
  [0.5, '2x'],
  [0.3, '3.33x'],
  [0.07, '14.3x'],
  [0.1001, '9.99x'],
  [0.10005, '10x'],
  [2, '0.5x'],
  [0, undefined],
])('the payout at a price of %s is shown as %s', (price, text) => {
  expect(formatMultiplier(price)).toBe(text);
});

it.each([
  [0, '0'],
  [999.99, '999'],
  [1234, '1.23k'],
  [999_995, '1000k'],
  ['2500000', '2.5M'],
  [12_345_678_901, '12345.68M'],
  [-1, undefined],
])('the volume %s is shown as %s', (volume, text) => {
  expect(formatVolume(volume)).toBe(text);
});

it('reads chances, and finds the tabs of a feed', () => {
  expect([0.4235, 1.2, -0.1].map(getAskPricePercent)).toEqual([42.35, 100, undefined]);
  const nfl = getFeedScreen('sports-football-nfl')!;
  expect(getFeedScreenTab(nfl, 'props').feedId).toBe('sports-football-nfl-win-totals');
  expect(getFeedScreenTab(nfl, 'else').id).toBe('games');
  expect(getFeedScreen('constructor')).toBeUndefined();
});
