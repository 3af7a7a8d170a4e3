import { expect, it } from 'vitest';
import { addTokenAmounts } from './index';

it.each([
  {
    what: 'the 0.7 SOL of a trade and the 0.00001 SOL of its fee',
    parts: [
      { amount: '700000000', decimals: 9 },
      { amount: '10000000000000', decimals: 18 },
    ],
    total: { amount: '700010000000000000', decimals: 18 },
  },
  {
    what: 'amounts in the same unit',
    parts: [
      { amount: '7', decimals: 6 },
      { amount: '5', decimals: 6 },
    ],
    total: { amount: '12', decimals: 6 },
  },
  { what: 'no amount of an unknown unit', parts: [{ amount: '7', decimals: 6 }, { amount: '5' }], total: undefined },
])('adds $what', ({ parts, total }) => {
  expect(addTokenAmounts(parts)).toEqual(total);
});
