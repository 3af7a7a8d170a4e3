import { wait } from '@nembra/controller-host';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { SECOND } from '~/constants/time';
import { keepAsking } from './keepAsking';

const LOOKS = 4;

/**
 * Reads the order with which a provider has returned the user. The service may learn of the payment only after that.
 */
export async function readReturnedOrder(read: () => Promise<RampsOrder>): Promise<RampsOrder> {
  for (let look = 1; ; look++) {
    const order = await keepAsking(read);
    if (order.status !== RampsOrderStatus.Precreated || look === LOOKS) return order;
    await wait(2 * SECOND);
  }
}
