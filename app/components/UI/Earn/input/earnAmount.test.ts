/*
 * Checks the amount arithmetic through plain function calls, without rendering a hook or a form.
 * The cases share one rate, 18 decimals and 2500 fiat per token, so expected values can be worked
 * out by hand.
 */
import { expect, it } from 'vitest';
import type { KeypadChange } from '~/components/UI/AmountEntry';
import { changeByKey, type EarnAmount, NO_AMOUNT, takeShare } from './earnAmount';

const ether = { decimals: 18, tokenFiatRate: 2500 };

function press(amount: EarnAmount, value: string, pressedKey: string): EarnAmount {
  return changeByKey(amount, { value, pressedKey } as KeypadChange, ether);
}

// Each row runs as tokens and again as fiat, since both follow the same typing rules. In the last
// row the result still has six decimals, one over the limit, yet a delete must go through.
it.each([
  { from: '5', value: '', key: 'delete', to: '0' },
  { from: '', value: '.', key: '.', to: '0.' },
  { from: '', value: '', key: '7', to: '7' },
  { from: '123456789012', value: '1234567890123', key: '3', to: '123456789012' },
  { from: '0.12345', value: '0.123456', key: '6', to: '0.12345' },
  { from: '0.1234567', value: '0.123456', key: 'delete', to: '0.123456' },
])('from $from, the key $key gives $to', ({ from, value, key, to }) => {
  expect(press({ ...NO_AMOUNT, amountToken: from }, value, key).amountToken).toBe(to);
  expect(press({ ...NO_AMOUNT, isFiat: true, amountFiat: from }, value, key).amountFiat).toBe(to);
});

// 25 / 2500 is 0.01 token, or 10^16 units. Comparing the new value with the token text would
// wrongly treat this press as no change.
it('reads typed fiat as fiat, even when its digits equal those of the token amount', () => {
  const amount = { ...NO_AMOUNT, isFiat: true, amountFiat: '2', amountToken: '25' };
  expect(press(amount, '25', '5')).toEqual({
    isFiat: true,
    amountFiat: '25',
    amountToken: '0.01',
    amountTokenMinimalUnit: 10n ** 16n,
  });
});

// A quarter of 1001 is 250.25, which bigint division cuts to 250.
it.each([
  { percent: 25, balance: 1001n, units: 250n },
  { percent: 100, balance: 1001n, units: 1001n },
  { percent: 100, balance: 1_234_567_890_123_456_789n, units: 1_234_567_890_123_456_789n },
])('$percent% of $balance units are $units', ({ percent, balance, units }) => {
  expect(takeShare(NO_AMOUNT, percent, balance, ether).amountTokenMinimalUnit).toBe(units);
});

// The fiat value comes from the exact units: 1.23456 * 2500 would give only 3086.40.
it('shows all of a balance with five decimals, and what it is worth with two', () => {
  expect(takeShare(NO_AMOUNT, 100, 1_234_567_890_123_456_789n, ether)).toMatchObject({
    amountToken: '1.23456',
    amountFiat: '3086.42',
  });
});
