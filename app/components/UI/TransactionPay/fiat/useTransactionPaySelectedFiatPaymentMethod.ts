import { useSelector } from 'react-redux';
import { selectPaymentMethods } from '~/selectors/rampsController';
import { useTransactionPayFiatPayment } from '../state/payData';

export function useTransactionPaySelectedFiatPaymentMethod() {
  const selectedId = useTransactionPayFiatPayment()?.selectedPaymentMethodId;
  const { data: paymentMethods } = useSelector(selectPaymentMethods);
  return selectedId === undefined ? undefined : paymentMethods.find(({ id }) => id === selectedId);
}
