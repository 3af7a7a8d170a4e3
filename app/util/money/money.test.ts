import { expect, it } from 'vitest';
import { ensureMonadKusdListed, formatNoFeeTokenBullets, isMoneyAccountDepositPrefillEnabled } from './index';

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
