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
])('a deposit for $intent, switched on: $isOn, begins with an amount: $begins', ({ intent, isOn, begins }) => {
  const switches = { remotePrefillEnabled: isOn, abTestPrefillEnabled: isOn, forceAddKusd: true };
  expect(isMoneyAccountDepositPrefillEnabled({ ...switches, intent })).toBe(begins);
});

it('tells the tokens without a fee by network, kUSD first where the money account is', () => {
  const table = ensureMonadKusdListed({ '0x1': ['USDC', 'DAI'], '0x8f': ['USDC', 'kUSD'], '0xabcdef': ['ODD'] });
  expect(formatNoFeeTokenBullets(table).split('\n')).toEqual([
    expect.stringMatching(/^• Ethereum.*: USDC, DAI$/),
    expect.stringMatching(/^• Monad.*: kUSD, USDC$/),
  ]);
});

it('takes the payment that is on its way for no deposit, though it has the type of one', () => {
  const withCall = (data: string) => ({ type: 'batch', nestedTransactions: [{ type: 'moneyAccountDeposit', data }] });
  const isDeposit = [withCall('0x0efe6a8b00'), withCall('0xd954863c00')].map((transaction) =>
    isMoneyDepositTx(transaction as unknown as TransactionMeta),
  );
  expect(isDeposit).toEqual([true, false]);
});

it.each([
  ['en', '299.999998', '$300.00'],
  ['en', '1299.989', '$1,299.98'],
  ['de', '1299.989', '1.299,98\u00a0$'],
])('in %s a balance of %s reads %s', async (tag, balance, text) => {
  await setLocale(tag);
  expect(moneyFormatBalance(new BigNumber(balance))).toBe(text);
});
