import type { RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { stopClock } from '@nembra/test-kit';
import { expect, it } from 'vitest';
import { readReturnedOrder } from './readReturnedOrder';

const clock = stopClock();

it.each<{ name: string; told: RampsOrderStatus[]; found: RampsOrderStatus }>([
  { name: 'is heard of a moment later', told: ['PRECREATED', 'PRECREATED', 'PENDING'], found: 'PENDING' },
  { name: 'was never made', told: ['PRECREATED'], found: 'PRECREATED' },
])('an order whose payment $name is $found', async ({ told, found }) => {
  const answers = [...told];
  const read = async () => ({ status: answers.length > 1 ? answers.shift() : answers[0] }) as RampsOrder;
  const reading = readReturnedOrder(read);
  await clock.advance(10_000);
  expect((await reading).status).toBe(found);
});
