import type { PerpsOrderFill } from '@nembra/perps-controller';
import { expect, it } from 'vitest';
import { getOpeningTime } from './getOpeningTime';

const fill = (timestamp: number, startPosition: string, symbol = 'ETH') =>
  ({ timestamp, startPosition, symbol }) as PerpsOrderFill;

it.each([
  { name: 'opened, and grown since', fills: [fill(9, '0.1'), fill(7, '0'), fill(5, '0.3')], openedAt: 7 },
  { name: 'turned round', fills: [fill(9, '0.1'), fill(8, '-0.2'), fill(7, '0')], openedAt: 8 },
  { name: 'older than all that is known', fills: [fill(9, '0', 'BTC'), fill(6, '0.1')], openedAt: 6 },
  { name: 'of which no trade is known', fills: [], openedAt: undefined },
])('a long position that was $name is dated $openedAt', ({ fills, openedAt }) => {
  expect(getOpeningTime({ symbol: 'ETH', size: '0.4' }, fills)).toBe(openedAt);
});
