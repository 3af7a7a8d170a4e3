import { wait } from '@nembra/controller-host';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { SECOND } from '~/constants/time';
import { keepAsking } from './keepAsking';

const LOOKS = 4;

/** The order behind a provider's return. The service may hear of its payment only after the user is back. */
export async function readReturnedOrder(read: () => Promise<RampsOrder>): Promise<RampsOrder> {
  for (let look = 1; ; look++) {
    const order = await keepAsking(read);
    if (order.status !== RampsOrderStatus.Precreated || look === LOOKS) return order;
    await wait(2 * SECOND);
  }
}
