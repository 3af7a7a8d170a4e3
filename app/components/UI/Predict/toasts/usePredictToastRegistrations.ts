import {
  findByAddress,
  PREDICT_BALANCE_CHAIN_ID,
  PREDICT_ERROR_CODES,
  type PredictTransactionStatusChange,
  Side,
} from '@nembra/predict-controller';
import { toEvmCaipChainId } from '@nembra/primitives';
import type { ToastOptions, ToastRef } from '~/component-library/components/Toast';
import { ActivityTypeFilter, navigateToTransactionDetails } from '~/components/UI/Activity';
import type { ToastRegistration } from '~/components/UI/ControllerEventToastBridge';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { describePayFailure, getPayFailure } from '~/util/pay';
import { inDollars } from '../order/inDollars';
import { getPlaceOrderErrorOutcome } from '../order/orderErrors';
import { buildFailedOrderToast } from '../order/tellOfFailedOrder';
import { formatFunds } from '../parts/formatFunds';
import { refreshPredictAccount } from '../queries/refreshPredictAccount';
import { PredictToasts, showSuccessToast } from './predictToasts';
import { getWithdrawConfirmedMessage } from './withdrawMessage';

type Change = PredictTransactionStatusChange;

const trackButton = (transactionId: string | undefined, toasts: ToastRef): Partial<ToastOptions> =>
  transactionId
    ? {
        closeButtonOptions: {
          variant: 'Link',
          label: strings('predict.toast.track'),
          onPress() {
            // A toast stays for a moment after the wallet is locked, and opening the details would close the lock
            // screen.
            if (!EngineHolder.isUnlocked || !NavigationHolder.navigation) return;
            toasts.closeToast();
            navigateToTransactionDetails(NavigationHolder.navigation, {
              transactionId,
              initialTypeFilter: ActivityTypeFilter.Predictions,
              chainId: toEvmCaipChainId(PREDICT_BALANCE_CHAIN_ID),
            });
          },
        },
      }
    : {};

/** Titles for transactions that have started, and may take minutes. */
const BEGUN = { deposit: 'deposit_begun', withdraw: 'withdraw_begun', claim: 'claim_begun' } as const;
const FAILED = { deposit: 'deposit_failed', withdraw: 'withdraw_failed', claim: 'claim_failed' } as const;

export function tellOfPredictChange(change: Change, toasts: ToastRef): void {
  const { type, status, amount, transactionId, transactionError } = change;
  const { showToast } = toasts;
  const succeed = (title: string, description: string) =>
    showSuccessToast({ showToast, title, description, iconColor: 'success-default' });
  if (type === 'order') {
    tellOfOrder(change, toasts, succeed);
    return;
  }
  if (type === 'depositAndOrder') {
    // A success is reported with the order, and a failure by the sheet of the bet if it is still open.
    if (status !== 'failed') return;
    const { activeBuyOrders } = EngineHolder.context.PredictController.state;
    if (findByAddress(activeBuyOrders, change.senderAddress)?.errorStage === 'payment') return;
    const title = strings('predict.order.payment_failed_title');
    const description = describePayFailure(transactionError) ?? strings('predict.order.payment_failed_body_generic');
    showToast(PredictToasts.failed({ title, description }));
    return;
  }
  if (status === 'approved') {
    const message = {
      title: strings(`predict.toast.${BEGUN[type]}`),
      description: strings('predict.toast.begun_text'),
    };
    showToast(PredictToasts.inProgress(message, trackButton(transactionId, toasts)));
  } else if (status === 'failed') {
    // A withdrawal is refunded to the Predict balance, not to the account.
    const isBack = type === 'withdraw' && getPayFailure(transactionError) === 'pay_refunded';
    const message = {
      title: strings(`predict.toast.${FAILED[type]}`),
      description: (!isBack && describePayFailure(transactionError)) || strings(`predict.toast.${FAILED[type]}_text`),
    };
    showToast(PredictToasts.failed(message));
  } else if (status === 'confirmed') {
    if (type === 'withdraw') {
      const { title, description } = getWithdrawConfirmedMessage(transactionId, amount);
      succeed(title, description);
    } else if (type === 'deposit') {
      succeed(
        strings('predict.toast.deposit_done'),
        amount
          ? strings('predict.toast.deposit_done_text', { amount: formatFunds(amount) })
          : strings('predict.toast.deposit_done_text_unknown'),
      );
    } else if (amount) {
      succeed(
        strings('predict.toast.claim_done'),
        strings('predict.toast.claim_done_text', { amount: formatFunds(amount) }),
      );
      // A claim of lost positions only must not be reported as a win.
    } else succeed(strings('predict.toast.cleared'), strings('predict.toast.cleared_text'));
  }
}

function tellOfOrder(
  { status, side, amount = 0, isPostDepositOrderFailure, errorMessage }: Change,
  { showToast }: ToastRef,
  succeed: (title: string, description: string) => void,
): void {
  if (status === 'confirmed') {
    if (side === Side.SELL) {
      succeed(
        strings('predict.toast.cashed_out'),
        strings('predict.toast.cashed_out_text', { amount: formatFunds(amount) }),
      );
    } else {
      succeed(strings('predict.toast.placed'), strings('predict.toast.placed_text', { amount: inDollars(amount) }));
    }
  } else if (isPostDepositOrderFailure) {
    const hasMoved = getPlaceOrderErrorOutcome(errorMessage)?.status === 'order_not_filled';
    const description = [
      hasMoved && strings('predict.toast.price_had_moved'),
      errorMessage === PREDICT_ERROR_CODES.WALLET_LOCKED && strings('predict.toast.was_locked'),
      amount
        ? strings('predict.toast.money_kept_text', { amount: formatFunds(amount) })
        : strings('predict.toast.money_kept_text_unknown'),
    ]
      .filter(Boolean)
      .join(' ');
    showToast(PredictToasts.warning({ title: strings('predict.toast.money_kept'), description }));
  } else if (side) showToast(buildFailedOrderToast(errorMessage ?? '', side));
}

const IS_OVER: readonly Change['status'][] = ['confirmed', 'failed', 'rejected'];

function hear(change: Change, toasts: ToastRef): void {
  if (IS_OVER.includes(change.status)) refreshPredictAccount();
  tellOfPredictChange(change, toasts);
}

/** Reports transactions that ended after a restart of the app, before the user logged in. */
export function tellOfEarlierChanges(toasts: ToastRef): void {
  for (const change of EngineHolder.context.PredictController.takeUntoldChanges()) hear(change, toasts);
}

const REGISTRATIONS: readonly ToastRegistration[] = [
  {
    eventName: 'PredictController:transactionStatusChanged',
    handler: (payload, toasts) => hear(payload as Change, toasts),
  },
];

/** Reports the result of each deposit, order, claim and withdrawal once. */
export const usePredictToastRegistrations = () => REGISTRATIONS;
