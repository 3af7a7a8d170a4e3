/*
 * Checks the money helpers through their index: when a deposit is prefilled, how tokens without a
 * fee are listed, which transactions count as deposits, and how balances read. The locale is state
 * that the tests share, so it goes back to English after each one.
 */
import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { afterEach, expect, it } from 'vitest';
import { setLocale } from '~/locales/i18n';
import {
  ensureMonadKusdListed,
  formatNoFeeTokenBullets,
  isMoneyAccountDepositPrefillEnabled,
  isMoneyDepositTx,
  moneyFormatBalance,
} from './index';

afterEach(() => setLocale('en'));

it.each([
  { intent: 'card', isOn: true, begins: false },
  { intent: 'addKusd', isOn: false, begins: true },
  { intent: undefined, isOn: true, begins: true },
  { intent: undefined, isOn: false, begins: false },
])('prefills a deposit for $intent with the switches at $isOn: $begins', ({ intent, isOn, begins }) => {
  // `forceAddKusd` is on in every row, so the first row shows that a card overrides it, and the
  // last that it needs the 'addKusd' intent.
  const switches = { remotePrefillEnabled: isOn, abTestPrefillEnabled: isOn, forceAddKusd: true };
  expect(isMoneyAccountDepositPrefillEnabled({ ...switches, intent })).toBe(begins);
});

it('lists the tokens without a fee by network, and kUSD first where the money account is', () => {
  // No network name is known for '0xabcdef', so its line is left out.
  const table = ensureMonadKusdListed({ '0x1': ['USDC', 'DAI'], '0x8f': ['USDC', 'kUSD'], '0xabcdef': ['ODD'] });
  expect(formatNoFeeTokenBullets(table).split('\n')).toEqual([
    expect.stringMatching(/^• Ethereum.*: USDC, DAI$/),
    expect.stringMatching(/^• Monad.*: kUSD, USDC$/),
  ]);
});

it('does not count the payment that funds a deposit as a deposit, though both have the same type', () => {
  const withCall = (data: string) => ({ type: 'batch', nestedTransactions: [{ type: 'moneyAccountDeposit', data }] });
  const isDeposit = [withCall('0x0efe6a8b00'), withCall('0xd954863c00')].map((transaction) =>
    isMoneyDepositTx(transaction as unknown as TransactionMeta),
  );
  expect(isDeposit).toEqual([true, false]);
});

// 299.999998 + 0.00001 = 300.000008, cut to 300.00; 1299.98901 is cut to 1299.98, not rounded up.
it.each([
  ['en', '299.999998', '$300.00'],
  ['en', '1299.989', '$1,299.98'],
  ['de', '1299.989', '1.299,98\u00a0$'],
])('in %s a balance of %s reads %s', async (tag, balance, text) => {
  await setLocale(tag);
  expect(moneyFormatBalance(new BigNumber(balance))).toBe(text);
});
