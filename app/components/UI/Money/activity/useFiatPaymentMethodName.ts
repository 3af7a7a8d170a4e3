import type { TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectRampsOrders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';

/** Payment method of a deposit from fiat, such as "Debit card". Fetches the order when the wallet does not know it. */
export function useFiatPaymentMethodName({ nembraPay, txParams }: TransactionMeta): string | undefined {
  const { orderId, provider } = nembraPay?.fiat ?? {};
  const { from } = txParams;
  const name = useSelector((state: RootState) =>
    orderId
      ? selectRampsOrders(state).find(({ providerOrderId }) => providerOrderId === orderId)?.paymentMethod?.name
      : undefined,
  );
  useEffect(() => {
    if (name || !orderId || !provider || !from) return;
    // When this fails, the row shows the provider's name.
    EngineHolder.context.RampsController.getOrder(provider, orderId, from).catch(() => {});
  }, [name, orderId, provider, from]);
  return name;
}
