import { useSelector } from 'react-redux';
import { selectPaymentMethods } from '~/selectors/rampsController';
import { useTransactionPayFiatPayment } from '../state/payData';

/** The selected card or bank payment, if any. */
export function useTransactionPaySelectedFiatPaymentMethod() {
  const selectedId = useTransactionPayFiatPayment()?.selectedPaymentMethodId;
  const { data: paymentMethods } = useSelector(selectPaymentMethods);
  return selectedId === undefined ? undefined : paymentMethods.find(({ id }) => id === selectedId);
}
