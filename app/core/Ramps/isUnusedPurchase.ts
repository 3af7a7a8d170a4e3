import type { RampsOrder } from '@nembra/ramps-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { extractOrderCode } from '~/util/ramps';
import { getHeadlessOrderContext } from './headlessOrderContexts';

/**
 * Whether a feature bought crypto for a payment that did not continue, because the wallet was locked or closed
 * meanwhile.
 */
export function isUnusedPurchase({ providerOrderId }: Pick<RampsOrder, 'providerOrderId'>): boolean {
  if (!getHeadlessOrderContext(providerOrderId)) return false;
  const { TransactionController, TransactionPayController } = EngineHolder.context;
  const usedIds = [
    ...TransactionController.state.transactions.map(({ nembraPay }) => nembraPay?.fiat?.orderId),
    ...Object.values(TransactionPayController.state.transactionData).map(({ fiatPayment }) => fiatPayment.orderId),
  ];
  const code = extractOrderCode(providerOrderId);
  return !usedIds.some((id) => id !== undefined && extractOrderCode(id) === code);
}
