import { Side } from '@nembra/predict-controller';
import type { ToastOptions } from '~/component-library/components/Toast';
import { strings } from '~/locales/i18n';
import { untilUnlocked } from '~/util/untilUnlocked';
import { PredictToasts, showPredictToast } from '../toasts/predictToasts';
import { getPlaceOrderErrorOutcome } from './orderErrors';

const TEXTS = {
  [Side.BUY]: { title: 'predict.order.order_failed_title', body: 'predict.order.order_failed_body' },
  [Side.SELL]: { title: 'predict.order.cash_out_failed_title', body: 'predict.order.cash_out_failed_body' },
} as const;

/** Shows a toast for an order that fails after its sheet was closed. */
export async function tellOfFailedOrder(error: string, side: Side): Promise<void> {
  await untilUnlocked();
  showPredictToast(buildFailedOrderToast(error, side));
}

export const buildFailedOrderToast = (error: string, side: Side): ToastOptions =>
  PredictToasts.failed({ title: strings(TEXTS[side].title), description: describeFailedOrder(error, side) });

export function describeFailedOrder(error: string, side: Side): string {
  const outcome = getPlaceOrderErrorOutcome(error);
  if (outcome?.status === 'order_not_filled') return strings('predict.order.price_moved');
  return outcome?.error ?? strings(TEXTS[side].body);
}
