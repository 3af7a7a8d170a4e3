import {
  type ActiveAbTests,
  ActiveOrderState,
  getBuyAllInCostInCents,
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
  /** All that leaves, as the sheet shows it. */
  totalUsd: number | undefined;
  analyticsProperties: PredictAnalyticsProperties;
  activeAbTests?: ActiveAbTests;
  /** A screen of its own reports by itself that it was left. */
  isScreen: boolean;
  /** Never fails. */
  refreshPreview(): Promise<unknown>;
  canPayWithToken: boolean;
  /** The order has failed after the sheet was left. */
  onLateFailure(error: string): void;
};

/** Places the bet of a sheet, and leaves nothing behind when the sheet goes. */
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

  /** A payment by another token waits beside the bet, for whoever chooses one. It takes a moment to be prepared. */
  const preparePayment = useEffectEvent(async () => {
    await ensurePolygonNetworkExists().catch(() => undefined);
    if (!isMounted.current || !isOwnerSelected()) return;
    const result = await initPayWithAnyToken();
    if (!result.success) DevLogger.log('usePredictBuyActions: initPayWithAnyToken failed', { error: result.error });
    // The sheet was left meanwhile.
    if (owner && !isBuyOpen(owner) && EngineHolder.isRunning) rejectPendingTransactions(owner);
  });
  const isUnlocked = useSelector(selectIsUnlocked);
  const payment = useSelector((state: RootState) => selectTransactionMetadataById(state, activeOrder?.transactionId));
  // It ends with a payment that has failed, and when the wallet is locked.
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

  /** What the button does. Pressed twice, it is one bet. */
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
    // It may have failed because of its price: none but the newest is to be read now.
    if (result.status === 'error' && isMounted.current) await options.refreshPreview();
    // What the engine has noted of the order is to be read together with this.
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
    const { preview: shown, endsAt, amountUsd, analyticsProperties, activeAbTests, totalUsd } = options;
    const preview = shown && { ...shown, ...(endsAt !== undefined && { endsAt }) };
    if (!preview) return { status: 'error', error: PREDICT_ERROR_CODES.PREVIEW_NOT_AVAILABLE };
    // The sheet takes a moment to leave with its account.
    if (!isOwnerSelected()) return { status: 'error', error: PREDICT_ERROR_CODES.PLACE_ORDER_FAILED };
    const paysWithToken = activeOrder?.state === ActiveOrderState.PAY_WITH_ANY_TOKEN;
    const transactionId = paysWithToken ? activeOrder.transactionId : undefined;
    if (paysWithToken && !isPaymentWaiting(transactionId)) return renewPayment();
    // What pays has to be what the sheet names.
    const isAsShown = transactionId
      ? totalUsd !== undefined &&
        isPaymentAsShown(transactionId, { units: toUnits(getBuyAllInCostInCents(preview)), totalUsd })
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
    return placeOrder({ preview, analyticsProperties, attempt, ...(transactionId && { transactionId }) });
  }

  /** The prepared payment has gone, as it does when the wallet is locked. Nothing is bought before the next press. */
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
