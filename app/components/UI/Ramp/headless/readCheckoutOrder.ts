import { withTimeLimit } from '@nembra/controller-host';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import type { OpenedCheckout } from './sessions';

const LIMIT_MS = 10 * SECOND;

/** Reads the order of a checkout. Undefined if the provider has none yet, or cannot be reached. */
export async function readCheckoutOrder({
  orderId,
  providerCode,
  walletAddress,
}: OpenedCheckout): Promise<RampsOrder | undefined> {
  if (!orderId) return undefined;
  const asked = EngineHolder.context.RampsController.getOrder(providerCode, orderId, walletAddress);
  return withTimeLimit(
    asked.catch(() => undefined),
    LIMIT_MS,
    () => undefined,
  );
}

/** Whether the provider has received the money. An order that is only created may still be unpaid. */
export const isPaidOrder = ({ status }: Pick<RampsOrder, 'status'>): boolean =>
  status === RampsOrderStatus.Pending || status === RampsOrderStatus.Completed;
