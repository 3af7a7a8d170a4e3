import { CardError, CardErrorType, type CardOrder } from '@nembra/card-controller';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { getCardSDK } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectCardHomeData } from '~/selectors/cardController';
import { flushPersistence } from '~/store/persistence';
import { AppLogger } from '~/util/logger';
import { METAL_CARD_PRICE } from './prices';

const { CARD } = RouteNames;

/** Whether an order is paid. Only the issuer's status decides. */
export const isPaidCardOrder = ({ status }: CardOrder): boolean => status.toUpperCase() === 'COMPLETED';

/** Matches the statuses of an order that can no longer be paid. */
export const isOverOrder = ({ status }: CardOrder): boolean => /^(expired|failed|cancell?ed|refunded)$/i.test(status);

/**
 * Handles the order of a metal card. It is created once, and can then be paid even after the payment page or the app
 * was closed.
 */
export function useMetalOrder() {
  const { navigate } = useNavigation<NavigationReference>();
  const isUpgrade = Boolean(useSelector(selectCardHomeData)?.card);
  const [order, setOrder] = useState<CardOrder | undefined>(() => EngineHolder.context.CardController.openOrder);
  const [price, setPrice] = useState(METAL_CARD_PRICE);
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<string>();

  // The user may have paid and then left the payment page.
  useFocusEffect(
    useCallback(() => {
      if (!order) return;
      let isGone = false;
      const forget = () => {
        EngineHolder.context.CardController.setOpenOrder(undefined);
        setOrder(undefined);
      };
      getCardSDK()
        .getOrderStatus(order.orderId)
        .then((now) => {
          if (isGone) return;
          if (isPaidCardOrder(now) || isOverOrder(now)) forget();
          if (isPaidCardOrder(now)) navigate(CARD.ORDER_COMPLETED, { isUpgrade });
        })
        .catch((failure) => {
          if (failure instanceof CardError && failure.type === CardErrorType.NOT_FOUND) forget();
          else AppLogger.error(failure, 'An order of the card could not be read');
        });
      return () => {
        isGone = true;
      };
    }, [order, isUpgrade, navigate]),
  );

  async function pay(): Promise<void> {
    if (isBusy) return;
    setIsBusy(true);
    setError(undefined);
    try {
      const made = order ?? (await getCardSDK().createOrder());
      setOrder(made);
      // Stored before the payment, or a user who comes back would pay for a second order.
      EngineHolder.context.CardController.setOpenOrder(made);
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

  return { price, pay, isBusy, error };
}

/** The issuer's own words if it has answered. */
function describeFailure(failure: unknown): string {
  if (!(failure instanceof CardError)) return strings('card.review_order.failed');
  const { type, message } = failure;
  if (type === CardErrorType.NETWORK_ERROR) return strings('card.card_authentication.errors.network_error');
  return type === CardErrorType.TIMEOUT_ERROR ? strings('card.card_authentication.errors.timeout_error') : message;
}
