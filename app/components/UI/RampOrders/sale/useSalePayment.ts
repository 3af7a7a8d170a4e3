import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getSalePayment, type SalePayment } from '~/core/Ramps';
import type { FiatOrder } from '~/reducers/fiatOrders';
import { selectTransactions } from '~/selectors/transactionController';

const NOTHING: SalePayment = { status: 'open' };

/** Whether the crypto of a sale has been sent. */
export function useSalePayment(order: FiatOrder | undefined): SalePayment {
  const transactions = useSelector(selectTransactions);
  return useMemo(() => (order ? getSalePayment(order, transactions) : NOTHING), [order, transactions]);
}
