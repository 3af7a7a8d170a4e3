import type { ActivityItem } from '@nembra/activity-formatting';
import { expect, it } from 'vitest';
import { getSubtitle } from './getSubtitle';

const [ME, ISSUER, CARD, TREASURY] = ['1', '2', '3', '4'].map((digit) => `0x${digit.repeat(40)}`);
const NAMES = new Map([
  [CARD, 'Vornel card'],
  [ME, 'Account 1'],
]);

it.each([
  { case: 'a purchase that the issuer collects', call: { from: ISSUER, to: CARD }, told: 'to Vornel card' },
  { case: 'a payment that a relay sends', call: { from: ISSUER, to: ME }, told: 'to 0x4444…4444' },
  { case: 'a payment of the account itself', call: { from: ME, to: CARD }, told: 'to 0x4444…4444' },
])('says where $case has gone', ({ call, told }) => {
  const item = {
    type: 'send',
    chainId: 'eip155:1',
    raw: { type: 'apiEvmTransaction', data: call },
    data: { from: ME, to: TREASURY, token: { direction: 'out', symbol: 'USDC' } },
  } as unknown as ActivityItem;
  expect(getSubtitle(item, (address) => NAMES.get(address))).toBe(told);
});
