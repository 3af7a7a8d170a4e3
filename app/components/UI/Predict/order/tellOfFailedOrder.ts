import { strings } from '~/locales/i18n';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { getPlaceOrderErrorOutcome } from './orderErrors';

/** Shows a toast for an order that fails after its sheet was closed. */
export function tellOfFailedOrder(error: string): void {
  const outcome = getPlaceOrderErrorOutcome(error);
  const reason =
    outcome?.status === 'order_not_filled'
      ? strings('predict.order.price_moved')
      : (outcome?.error ?? strings('predict.order.order_failed_body'));
  showPredictToast(PredictToasts.orderFailed(reason));
}
