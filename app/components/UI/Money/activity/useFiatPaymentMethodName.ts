import type { TransactionMeta } from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectRampsOrders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';

/** With what the money for a deposit was paid, such as "Debit card". An order that the wallet does not know is fetched. */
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
    // Without an answer the row names the provider.
    EngineHolder.context.RampsController.getOrder(provider, orderId, from).catch(() => {});
  }, [name, orderId, provider, from]);
  return name;
}
