import { CardError, CardErrorType, type CardOrder } from '@nembra/card-controller';
import { isOnItsWay } from '@nembra/transaction-controller';
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { SECOND } from '~/constants/time';
import { getCardSDK } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { useInterval } from '~/hooks/useInterval';
import { strings } from '~/locales/i18n';
import type { NavigationReference, ResetState } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData, selectOpenCardOrder } from '~/selectors/cardController';
import { selectTransactions } from '~/selectors/transactionController';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { findOrderPayment } from './findOrderPayment';
import { METAL_CARD_PRICE } from './prices';

const { CARD } = RouteNames;
export const LOOK_EVERY_MS = 5 * SECOND;

/** Whether an order is paid. Only the issuer's status decides. */
export const isPaidCardOrder = ({ status }: CardOrder): boolean => status.toUpperCase() === 'COMPLETED';

/** Matches the statuses of an order that can no longer be paid. */
export const isOverOrder = ({ status }: CardOrder): boolean => /^(expired|failed|cancell?ed|refunded)$/i.test(status);

/**
 * Handles the order of a metal card. It is created once, and can then be paid even after the payment page or the app
 * was closed.
 */
export function useMetalOrder() {
  const { navigate, reset } = useNavigation<NavigationReference>();
  const { isFocused } = useNavigation();
  const isUpgrade = Boolean(useSelector(selectCardHomeData)?.card);
  const order = useSelector(selectOpenCardOrder);
  const payment = findOrderPayment(order, useSelector(selectTransactions));
  const isOver = order !== undefined && isOverOrder(order);
  const isPaidTooLate = payment && isOver && !isOnItsWay(payment.status);
  const isUnsigned = payment?.isAwaitingSigner === true;
  const [price, setPrice] = useState(METAL_CARD_PRICE);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string>();

  /** Looks whether the order is paid or over. The user may have paid and then left the payment page. */
  const look = async (orderId: string) => {
    const { CardController } = EngineHolder.context;
    try {
      const now = await readOrder(orderId);
      if (!isFocused() || CardController.openOrder?.orderId !== orderId) return;
      if (isPaidCardOrder(now)) reset(finishOrder(isUpgrade));
      else if (isOverOrder(now)) endOrder(now);
    } catch (failure) {
      AppLogger.error(failure, 'An order of the card could not be read');
    }
  };
  useInterval(() => void (order && look(order.orderId)), {
    delay: useIsFocused() && order ? LOOK_EVERY_MS : undefined,
    immediate: true,
  });

  async function pay(): Promise<void> {
    if (isBusy) return;
    setIsBusy(true);
    setError(undefined);
    try {
      const { CardController } = EngineHolder.context;
      const { openOrder } = CardController;
      const made = openOrder && !isOverOrder(openOrder) ? openOrder : await getCardSDK().createOrder();
      // Stored before the payment, or a user who comes back would pay for a second order.
      CardController.setOpenOrder(made);
      await flushPersistence('CardController');
      const { amount, paymentId } = made.paymentConfig ?? {};
      if (typeof paymentId !== 'string') throw new Error('The order cannot be paid');
      if (amount !== undefined && Number(amount) !== Number(price)) {
        // The user must see a changed price before paying it.
        setPrice(String(amount));
        setError(strings('card.review_order.price_changed'));
      } else {
        navigate(CARD.MODALS.ID, {
          screen: CARD.MODALS.DAIMO_PAY,
          params: { orderId: made.orderId, paymentId, isUpgrade },
        });
      }
    } catch (failure) {
      setError(describeFailure(failure));
    }
    setIsBusy(false);
  }

  return {
    price,
    pay,
    isBusy,
    // The page must not ask for a signature that pays an order that is over.
    isPaymentOnItsWay: payment !== undefined && !isPaidTooLate && !(isOver && isUnsigned),
    isUnsigned,
    error: error ?? (isPaidTooLate ? strings('card.review_order.paid_too_late') : undefined),
  };
}

/**
 * Forgets a paid order, and reads the card again. Otherwise its page would offer the metal card once more. Returns the
 * pages to show, without those of the order: the Back button must not lead to one that asks for the payment again.
 */
export function finishOrder(isUpgrade: boolean): ResetState {
  const { CardController } = EngineHolder.context;
  CardController.setOpenOrder(undefined);
  CardController.invalidateFetch();
  void CardController.fetchCardHomeData({ force: true });
  return { index: 1, routes: [{ name: CARD.HOME }, { name: CARD.ORDER_COMPLETED, params: { isUpgrade } }] };
}

/** An order that the issuer no longer knows can't be paid either. */
async function readOrder(orderId: string): Promise<CardOrder> {
  try {
    return await getCardSDK().getOrderStatus(orderId);
  } catch (failure) {
    if (failure instanceof CardError && failure.type === CardErrorType.NOT_FOUND) return { orderId, status: 'EXPIRED' };
    throw failure;
  }
}

/**
 * Keeps an order that the user has paid or may still pay, until the user orders again. Otherwise the next visit would
 * just offer to pay.
 */
function endOrder({ status }: CardOrder): void {
  const { CardController } = EngineHolder.context;
  const { openOrder } = CardController;
  const isKept = openOrder?.receivers !== undefined;
  if (isKept && openOrder.status === status) return;
  CardController.setOpenOrder(isKept ? { ...openOrder, status } : undefined);
}

/** The issuer's own words if it has answered. */
function describeFailure(failure: unknown): string {
  if (!(failure instanceof CardError)) return strings('card.review_order.failed');
  const { type, message } = failure;
  if (type === CardErrorType.NETWORK_ERROR) return strings('card.card_authentication.errors.network_error');
  return type === CardErrorType.TIMEOUT_ERROR ? strings('card.card_authentication.errors.timeout_error') : message;
}
