import { withTimeLimit } from '@nembra/controller-host';
import { type RampsOrder, RampsOrderStatus } from '@nembra/ramps-controller';
import { SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import type { OpenedCheckout } from './sessions';

const LIMIT_MS = 10 * SECOND;

/** The order behind a checkout that was opened. Nothing where the provider knows none yet, or cannot be asked. */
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

/** The provider has the money. One that is only created may still wait for it. */
export const isPaidOrder = ({ status }: Pick<RampsOrder, 'status'>): boolean =>
  status === RampsOrderStatus.Pending || status === RampsOrderStatus.Completed;
