import { Side } from '@nembra/predict-controller';
import { strings } from '~/locales/i18n';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { getPlaceOrderErrorOutcome } from './orderErrors';

const TEXTS = {
  [Side.BUY]: { title: 'predict.order.order_failed_title', body: 'predict.order.order_failed_body' },
  [Side.SELL]: { title: 'predict.order.cash_out_failed_title', body: 'predict.order.cash_out_failed_body' },
} as const;

/** Shows a toast for an order that fails after its sheet was closed. */
export function tellOfFailedOrder(error: string, side: Side): void {
  const title = strings(TEXTS[side].title);
  showPredictToast(PredictToasts.failed({ title, description: describeFailedOrder(error, side) }));
}

export function describeFailedOrder(error: string, side: Side): string {
  const outcome = getPlaceOrderErrorOutcome(error);
  if (outcome?.status === 'order_not_filled') return strings('predict.order.price_moved');
  return outcome?.error ?? strings(TEXTS[side].body);
}
