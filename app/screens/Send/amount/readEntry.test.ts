import { expect, it } from 'vitest';
import { type Entry, type Funds, type Reading, readEntry } from './readEntry';

const coin: Funds = { decimals: 3, isCoin: true, balance: 1001n, coinsWei: 1001n, feeWei: 10n, fiatRate: '3' };
const token: Funds = { ...coin, isCoin: false };
const typed = (text: string, isFiat = false): Entry => ({ text, isFiat });

it.each<[string, Entry, Funds, Partial<Reading>]>([
  ['a share is cut', { percent: 75 }, coin, { units: 750n }],
  ['all of the coin leaves the fee', { percent: 100 }, coin, { units: 991n }],
  ['all of a token is all', { percent: 100 }, token, { units: 1001n }],
  ['the fee takes all', { percent: 100 }, { ...coin, feeWei: 2000n }, { units: 0n, error: 'nothing_after_fee' }],
  ['one unit too much', typed('1.002'), coin, { error: 'too_much' }],
  ['one unit of the fee', typed('0.992'), coin, { warning: 'little_for_fee' }],
  ['a token without coins', typed('1'), { ...token, coinsWei: 9n }, { warning: 'little_for_fee' }],
  ['an unread balance is no empty one', typed('5'), { ...coin, balance: undefined }, { warning: 'unknown_balance' }],
  ['money is cut', typed('2', true), coin, { units: 666n, value: '0.666' }],
  ['money too little for one', typed('2.99', true), { ...token, decimals: 0 }, { units: 0n }],
  ['a tiny price', typed('0.01', true), { ...token, decimals: 0, fiatRate: '0.000012' }, { units: 833n }],
  ['a price that has gone', typed('2', true), { ...coin, fiatRate: undefined }, { units: 0n }],
])('%s', (_, entry, funds, expected) => {
  const { error, warning, ...reading } = readEntry(entry, funds, false);
  expect({ ...reading, error, warning }).toMatchObject({ error: undefined, warning: undefined, ...expected });
});

it('sends the same amount whichever unit is shown', () => {
  expect(readEntry(typed('0.333'), coin, true)).toMatchObject({ units: 333n, text: '0.99' });
  expect(readEntry(typed('2.', true), coin, true)).toMatchObject({ units: 666n, text: '2.' });
});
