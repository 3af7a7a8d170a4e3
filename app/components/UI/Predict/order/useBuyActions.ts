import {
  type ActiveAbTests,
  ActiveOrderState,
  getBuyPaymentInCents,
  type OrderPreview,
  PREDICT_ERROR_CODES,
  type PredictAnalyticsProperties,
  PredictDismissalMethod,
  PredictEventValues,
  type PredictOrderResult,
} from '@nembra/predict-controller';
import { toErrorMessage } from '@nembra/primitives';
import { TransactionStatus } from '@nembra/transaction-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { useIsMounted } from '~/hooks/useIsMounted';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { DevLogger } from '~/util/logger';
import { getEvmAccountFromSelectedAccountGroup, usePredictAddress } from '../queries/selectedAccount';
import { usePredictNetworkManagement } from '../queries/usePredictNetworkManagement';
import {
  predictBuyPreviewDismissedViaBackRef,
  predictBuyPreviewOrderInitiatedRef,
  predictBuyPreviewSessionRef,
} from './buyPreviewMarkers';
import { isBuyOpen, noteOpenBuy } from './openBuys';
import { acceptPayment, isPaymentAsShown, isPaymentWaiting, rejectPendingTransactions } from './pendingPayments';
import { toUnits } from './transferUnits';
import { usePredictActiveOrder } from './usePredictActiveOrder';
import { usePredictPaymentToken } from './usePredictPaymentToken';
import { usePredictTrading } from './usePredictTrading';

const { PAYMENT_METHOD } = PredictEventValues;
const controller = () => EngineHolder.context.PredictController;

type Options = {
  preview: OrderPreview | undefined;
  endsAt: number | undefined;
  amountUsd: number;
  /** The stake with all costs, as shown on the sheet. */
  totalUsd: number | undefined;
  /** What the sheet bets on. */
  title: string;
  analyticsProperties: PredictAnalyticsProperties;
  activeAbTests?: ActiveAbTests;
  /** A separate screen reports its own dismissal. */
  isScreen: boolean;
  /** Never rejects. */
  refreshPreview(): Promise<unknown>;
  canPayWithToken: boolean;
  /** Called when the order fails after the sheet was closed. */
  onLateFailure(error: string): void;
};

/** Places the bet of a sheet, and cleans up when the sheet closes. */
export function usePredictBuyActions(options: Options) {
  const { placeOrder, initPayWithAnyToken } = usePredictTrading();
  const { resetSelectedPaymentToken } = usePredictPaymentToken();
  const { activeOrder, isPlacingOrder } = usePredictActiveOrder();
  const { canPayWithToken } = options;
  const { ensurePolygonNetworkExists } = usePredictNetworkManagement();
  const address = usePredictAddress();
  const [owner] = useState(address);
  const isOwnerSelected = () => getEvmAccountFromSelectedAccountGroup()?.address === owner;
  const isMounted = useIsMounted();
  const [isConfirming, setConfirming] = useState(false);
  const isBusy = useRef(false);
  const [failure, setFailure] = useState<string>();
  const hasInitiated = useRef(false);

  /** Prepares a payment in advance, because this takes a moment, in case the user chooses to pay with another token. */
  const preparePayment = useEffectEvent(async () => {
    await ensurePolygonNetworkExists().catch(() => undefined);
    if (!isMounted.current || !isOwnerSelected()) return;
    const result = await initPayWithAnyToken();
    if (!result.success) DevLogger.log('usePredictBuyActions: initPayWithAnyToken failed', { error: result.error });
    // The sheet was closed in the meantime.
    if (owner && !isBuyOpen(owner) && EngineHolder.isRunning) rejectPendingTransactions(owner);
  });
  const isUnlocked = useSelector(selectIsUnlocked);
  const payment = useSelector((state: RootState) => selectTransactionMetadataById(state, activeOrder?.transactionId));
  // The prepared payment is gone after it has failed, or after the wallet was locked.
  const lacksPayment =
    canPayWithToken &&
    isUnlocked &&
    !isConfirming &&
    !isPlacingOrder &&
    activeOrder !== undefined &&
    payment?.status !== TransactionStatus.unapproved;
  useEffect(() => {
    if (lacksPayment) void preparePayment();
  }, [lacksPayment]);

  const leave = useEffectEvent(() => {
    const { PredictController } = EngineHolder.context;
    const { analyticsProperties, activeAbTests, isScreen } = options;
    if (isScreen && !hasInitiated.current) {
      PredictController.trackBetslipDismissed({
        analyticsProperties,
        dismissalMethod: predictBuyPreviewDismissedViaBackRef.current
          ? PredictDismissalMethod.BACK_BUTTON
          : PredictDismissalMethod.SWIPE,
        hadEnteredAmount: predictBuyPreviewSessionRef.hadEnteredAmount,
        timeOnScreenMs: Date.now() - predictBuyPreviewSessionRef.mountTimestamp,
        activeAbTests,
      });
    }
    if (isScreen) {
      predictBuyPreviewDismissedViaBackRef.current = false;
      predictBuyPreviewOrderInitiatedRef.current = false;
    }
    resetSelectedPaymentToken();
    PredictController.cancelRetryablePredictBuyAttempt();
    PredictController.clearActiveOrder(owner);
    if (owner) rejectPendingTransactions(owner);
  });
  useEffect(() => {
    const noteClosed = noteOpenBuy(owner ?? '');
    controller().clearOrderError();
    if (canPayWithToken) void preparePayment();
    return () => {
      noteClosed();
      if (EngineHolder.isRunning) leave();
    };
  }, [owner, canPayWithToken]);

  /** Handles a press of the button. A second press does not place a second bet. */
  async function confirm(): Promise<PredictOrderResult | undefined> {
    if (isBusy.current) return undefined;
    isBusy.current = true;
    hasInitiated.current = true;
    predictBuyPreviewOrderInitiatedRef.current = true;
    setConfirming(true);
    setFailure(undefined);
    const result = await place().catch(
      (error): PredictOrderResult => ({ status: 'error', error: toErrorMessage(error) }),
    );
    // The price may be the reason for the failure, so the new one is read before the error is shown.
    if (result.status === 'error' && isMounted.current) await options.refreshPreview();
    // Updates the store now, so that the controller's error appears together with this one.
    if (EngineHolder.isRunning) EngineService.flushState();
    isBusy.current = false;
    if (!isMounted.current) {
      if (result.status === 'error') options.onLateFailure(result.error);
      return result;
    }
    if (result.status === 'error') setFailure(result.error);
    if (result.status !== 'success') setConfirming(false);
    return result;
  }

  async function place(): Promise<PredictOrderResult> {
    const { preview: shown, endsAt, amountUsd, analyticsProperties, activeAbTests, title, totalUsd } = options;
    const preview = shown && { ...shown, ...(endsAt !== undefined && { endsAt }) };
    if (!preview) return { status: 'error', error: PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE };
    // After a change of account the sheet takes a moment to close.
    if (!isOwnerSelected()) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
    const paysWithToken = activeOrder?.state === ActiveOrderState.PAY_WITH_ANY_TOKEN;
    const transactionId = paysWithToken ? activeOrder.transactionId : undefined;
    if (paysWithToken && !isPaymentWaiting(transactionId)) return renewPayment();
    // The payment must match what the sheet shows.
    const isAsShown = transactionId
      ? totalUsd !== undefined &&
        isPaymentAsShown(transactionId, { units: toUnits(getBuyPaymentInCents(preview)), totalUsd })
      : controller().state.selectedPaymentToken === null;
    if (!isAsShown) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
    const attempt = controller().startPredictBuyAttempt({
      amountUsd,
      paymentMethod: paysWithToken ? PAYMENT_METHOD.PAY_WITH_ANY_TOKEN : PAYMENT_METHOD.PREDICT_BALANCE,
      analyticsProperties,
      sharePrice: preview.sharePrice,
      orderType: preview.orderType,
      activeAbTests,
    });
    if (transactionId) {
      acceptPayment(transactionId).catch((error) =>
        DevLogger.log('usePredictBuyActions: onApprovalConfirm rejected', { error: toErrorMessage(error) }),
      );
    }
    return placeOrder({ preview, title, analyticsProperties, attempt, ...(transactionId && { transactionId }) });
  }

  /**
   * Prepares a new payment after the old one is gone, for example because the wallet was locked. The user has to press
   * again to buy.
   */
  async function renewPayment(): Promise<PredictOrderResult> {
    DevLogger.log('usePredictBuyActions: PAY_WITH_ANY_TOKEN approval missing — attempting re-init');
    if (owner) rejectPendingTransactions(owner);
    controller().clearActiveOrderTransactionId();
    const result = await initPayWithAnyToken();
    if (result.success) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
    const { error } = result;
    DevLogger.log('usePredictBuyActions: initPayWithAnyToken failed on confirm re-init', { error: error || 'unknown' });
    return { status: 'error', error: error || PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
  }

  return { confirm, isConfirming, failure, clearFailure: () => setFailure(undefined), hasOwnerLeft: address !== owner };
}
