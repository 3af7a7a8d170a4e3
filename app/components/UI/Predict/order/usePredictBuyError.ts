/*
 * Turns the error of the last attempt into the text of a banner, or into undefined when there is
 * nothing to show. The error is first classified as an outcome, which is withheld while an order
 * is in progress or another message already covers the problem. The same outcome drives two
 * effects, one that reports payment failures to the controller and one that logs errors.
 */
import { formatCents, type PredictAnalyticsProperties, PredictTradeStatus } from '@nembra/predict-controller';
import { useEffect, useEffectEvent } from 'react';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { DevLogger } from '~/util/logger';
import { getPlaceOrderErrorOutcome } from './orderErrors';
import { usePredictActiveOrder } from './usePredictActiveOrder';
import { usePredictPaymentToken } from './usePredictPaymentToken';

export type PredictBuyErrorBannerInfo = {
  variant: 'price_changed' | 'order_failed' | 'payment_failed';
  title: string;
  description: string;
};

type Situation = {
  isConfirming: boolean;
  /** The error of the last attempt, used if the controller has stored none. */
  failure: string | undefined;
  /** True if the payment method cannot be used, for which the sheet already shows a message. */
  isBlocked: boolean;
  isSettling: boolean;
  sharePrice: number;
  analyticsProperties: PredictAnalyticsProperties;
};

/** The error of the last attempt to place the bet. */
export function usePredictBuyError({
  isConfirming,
  failure,
  isBlocked,
  isSettling,
  sharePrice,
  analyticsProperties,
}: Situation): PredictBuyErrorBannerInfo | undefined {
  const { activeOrder, isPlacingOrder } = usePredictActiveOrder();
  const { selectedPaymentToken, isPredictBalanceSelected } = usePredictPaymentToken();
  // An error stored by the controller takes precedence over the caller's local one.
  const error = activeOrder?.error ?? failure;
  // A block counts only for a settled token payment. With the balance selected, a blocked token
  // has no bearing on the bet, so the error is still shown.
  const isSpokenFor = isBlocked && !isPredictBalanceSelected && !isSettling;
  const outcome = isPlacingOrder || isConfirming || isSpokenFor ? undefined : getPlaceOrderErrorOutcome(error);
  // An unfilled order is never a payment failure, even if the stored stage says payment.
  const isPayment = outcome?.status === 'error' && activeOrder?.errorStage === 'payment';
  // The order's own token comes first, since the selection may have changed after the attempt.
  const token = activeOrder?.paymentTokenSymbol ?? selectedPaymentToken?.symbol;

  // As an effect event it reads the latest props and order without making them dependencies, so a
  // new share price does not send the report again.
  const report = useEffectEvent(() => {
    EngineHolder.context.PredictController.trackPredictOrderEvent({
      status: PredictTradeStatus.PAYMENT_FAILURE_PROMPTED,
      analyticsProperties,
      sharePrice,
      paymentTokenAddress: activeOrder?.paymentTokenAddress,
      paymentTokenSymbol: activeOrder?.paymentTokenSymbol,
    });
  });
  const log = useEffectEvent(() => {
    if (outcome?.status !== 'error') return;
    if (isPayment) DevLogger.log('usePredictBuyError: Showing payment error banner', { error, token });
    else DevLogger.log('usePredictBuyError: Showing order error banner', { error, description: outcome.error });
  });
  // Reports when isPayment turns true, and again only after it has been false in between.
  useEffect(() => {
    if (isPayment) report();
  }, [isPayment]);
  const status = outcome?.status;
  // Depends on the status string, so a render that yields the same status logs nothing more.
  useEffect(() => {
    if (status === 'error') log();
  }, [status]);

  if (!outcome) return undefined;
  if (outcome.status === 'order_not_filled') {
    return {
      variant: 'price_changed',
      title: strings('predict.order.price_changed_title'),
      description: strings('predict.order.price_changed_body', { price: formatCents(sharePrice) }),
    };
  }
  if (isPayment) {
    return {
      variant: 'payment_failed',
      title: strings('predict.order.payment_failed_title'),
      description: token
        ? strings('predict.order.payment_failed_body', { token })
        : strings('predict.order.payment_failed_body_generic'),
    };
  }
  return {
    variant: 'order_failed',
    title: strings('predict.order.order_failed_title'),
    description: outcome.error ?? strings('predict.order.order_failed_body'),
  };
}
