import { strings } from '~/locales/i18n';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { getPlaceOrderErrorOutcome } from './orderErrors';

/** For an order that fails when its sheet has gone. */
export function tellOfFailedOrder(error: string): void {
  const outcome = getPlaceOrderErrorOutcome(error);
  const reason =
    outcome?.status === 'order_not_filled'
      ? strings('predict.order.price_moved')
      : (outcome?.error ?? strings('predict.order.order_failed_body'));
  showPredictToast(PredictToasts.orderFailed(reason));
}
