import { expect, it } from 'vitest';
import { type OrderPreview, Side } from '../types/account';
import { toCredibleFill } from './venueOrders';

const buy = { side: Side.BUY, maxAmountSpent: 10, minAmountReceived: 20, tickSize: 0.01 } as OrderPreview;
const sell = { ...buy, side: Side.SELL, maxAmountSpent: 20, minAmountReceived: 10 };

it.each([
  { name: 'a purchase filled in part, for less than it would have paid', preview: buy, told: [4, 40], taken: [4, 40] },
  { name: 'a purchase told in millionths', preview: buy, told: [10_000_000, 20_000_000], taken: [10, 20] },
  { name: 'a purchase of more shares than the money can buy', preview: buy, told: [10, 5000], taken: [10, 20] },
  { name: 'a sale for more than a dollar a share', preview: sell, told: [20, 90], taken: [20, 10] },
])('accepts only plausible fills: $name', ({ preview, told, taken }) => {
  const [spentAmount = 0, receivedAmount = 0] = told;
  expect(Object.values(toCredibleFill({ spentAmount, receivedAmount }, preview))).toEqual(taken);
});
