import { ToastSeverity, toast } from '@nembra/design-system';
import { isSameAddress } from '@nembra/primitives';
import {
  type FiatQuote,
  isSamePayment,
  type TransactionPayData,
  type TransactionPayFiatCheckout,
  type TransactionPayFiatPayment,
  type TransactionPayQuote,
} from '@nembra/transaction-pay-controller';
import { useRef, useState } from 'react';
import { isPaidOrder, readCheckoutOrder, startHeadlessBuy } from '~/components/UI/Ramp';
import { SECOND } from '~/constants/time';
import { Engine } from '~/core/Engine';
import { useInterval } from '~/hooks/useInterval';
import { useIsMounted } from '~/hooks/useIsMounted';
import { strings } from '~/locales/i18n';
import { useConfirmationContext, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { getQuoteProviderName } from '~/util/ramps';
import { isWorsePrice } from '../state/isWorsePrice';
import { useTransactionPayFiatPayment } from '../state/payData';
import { askAboutCheckout } from './askAboutCheckout';
import { findLeftCheckout } from './findLeftCheckout';
import { getRampSurface } from './getFiatFunnelRampSurface';
import { readPurchase } from './useRampsQuoteOfPayment';

const LOOK_AGAIN_MS = 5 * SECOND;

type FiatPurchase = {
  buy(): void;
  /**
   * For payments with a token: asks first if the user has left a provider's page, because they may have paid there
   * already.
   */
  confirmOnce(confirm: () => void): void;
  isBuying: boolean;
};

/**
 * Buys the coin that pays for the transaction, on top of its confirmation. Once there is an order, the transaction is
 * confirmed automatically, because the user has already agreed to the whole payment.
 */
export function useFiatPurchase(): FiatPurchase {
  const { id: transactionId, type } = useTransactionMetadataOrThrow();
  const { setHeadlessBuyError } = useConfirmationContext();
  const [isBuying, setBuying] = useState(false);
  const isOpen = useRef(false);
  const isMounted = useIsMounted();
  const { checkouts, orderId } = useTransactionPayFiatPayment() ?? {};

  const readPayment = () => Engine.context.TransactionPayController.state.transactionData[transactionId];
  const change = (callback: (payment: TransactionPayFiatPayment) => void) =>
    Engine.context.TransactionPayController.updateFiatPayment({ transactionId, callback });
  const end = () => {
    isOpen.current = false;
    setBuying(false);
  };

  /** Continues with an order that was paid on a page which the user then left. Returns whether an order pays now. */
  async function takeUpCheckout(isStillWanted = () => true): Promise<boolean> {
    const left = readPayment()?.fiatPayment.checkouts ?? [];
    const orders = await Promise.all(left.map((checkout) => readCheckoutOrder(checkout)));
    if (!isMounted.current || !isStillWanted()) return false;
    const payment = readPayment();
    if (!payment) return false;
    if (payment.fiatPayment.orderId) return true;
    const bought = left
      .map((checkout, index) => ({ checkout, order: orders[index] }))
      .find(({ checkout, order }) => order && isPaidOrder(order) && isAwaited(checkout, payment));
    // The transaction continues by itself when its price has loaded.
    if (!bought?.order || payment.isLoading) return false;
    const { providerOrderId } = bought.order;
    const { rampsQuote, caipAssetId } = bought.checkout;
    change((fiatPayment) => Object.assign(fiatPayment, { orderId: providerOrderId, rampsQuote, caipAssetId }));
    return true;
  }

  const isWatching = checkouts !== undefined && !orderId && !isBuying;
  const look = () => {
    // While another provider's page is open, an earlier payment must not confirm the transaction below it.
    if (!isOpen.current) void takeUpCheckout(() => !isOpen.current);
  };
  useInterval(look, { delay: isWatching ? LOOK_AGAIN_MS : undefined, immediate: true });

  /**
   * Whether the user still wants to make the payment for which they pressed the button, and no earlier purchase has paid
   * for it.
   */
  async function isMeant(pressed: TransactionPayData, walletAddress: string): Promise<boolean> {
    // The user may return to the amount while the orders are being read.
    const [isTaken, left] = await Promise.all([takeUpCheckout(), findLeftCheckout({ transactionId, walletAddress })]);
    if (isTaken || !isMounted.current) return false;
    const payment = readPayment();
    if (!payment) return false;
    if (left) {
      const { checkout } = left;
      const isOwn = checkout.transactionId === transactionId && isAwaited(checkout, payment);
      if (!(await askAboutCheckout({ ...left, isPaid: left.isPaid && !isOwn }, { isAwaited: isOwn }))) return false;
      // Without this, the question would come back at every purchase.
      Engine.context.TransactionPayController.updateLeftCheckouts((all) =>
        all.flatMap((one) => {
          if (one.openedAt !== checkout.openedAt) return one;
          return left.isPaid ? [] : { ...one, isUnpaid: true };
        }),
      );
    }
    const now = isMounted.current ? readPayment() : undefined;
    return now !== undefined && !now.fiatPayment.orderId && isSamePayment(pressed, now);
  }

  async function buy(): Promise<void> {
    // The button has already checked that the controller's data match what the user has read.
    const pressed = readPayment();
    const { quotes: [quote] = [] } = pressed ?? {};
    if (isOpen.current || !pressed || quote?.strategy !== 'fiat') return;
    const { rampsQuote, assetId, walletAddress } = readPurchase(quote as TransactionPayQuote<FiatQuote>);
    isOpen.current = true;
    setBuying(true);
    setHeadlessBuyError(undefined);
    if (!(await isMeant(pressed, walletAddress))) return end();

    const { amountFiat } = pressed.fiatPayment;
    const bought = { rampsQuote, caipAssetId: assetId };
    const { TransactionPayController } = Engine.context;
    const openedAt = Date.now();
    startHeadlessBuy(
      {
        quote: rampsQuote,
        assetId,
        amount: rampsQuote.quote.amountIn,
        currency: 'USD',
        paymentMethodId: rampsQuote.quote.paymentMethod,
        rampSurface: getRampSurface(type),
        walletAddress,
      },
      {
        onCheckoutOpened(opened) {
          change((payment) => {
            payment.checkouts = [...(payment.checkouts ?? []), { ...opened, ...bought, amountFiat }];
          });
          const providerName = getQuoteProviderName(rampsQuote);
          const { amountIn } = rampsQuote.quote;
          const page = { ...opened, caipAssetId: assetId, amountFiat, transactionId, providerName, amountIn, openedAt };
          TransactionPayController.updateLeftCheckouts((all) => [...all, page]);
        },
        onOrderCreated(orderId) {
          TransactionPayController.updateLeftCheckouts((all) =>
            all.map((one) => (one.openedAt === openedAt ? { ...one, orderId } : one)),
          );
          change((payment) => Object.assign(payment, { orderId, ...bought }));
        },
        onError: ({ message }) => {
          setHeadlessBuyError(message);
          end();
        },
        onClose: end,
      },
    );
  }

  async function confirmOnce(confirm: () => void): Promise<void> {
    const pressed = readPayment();
    const { checkouts: [opened] = [], orderId: paidBy } = pressed?.fiatPayment ?? {};
    if (!pressed || !opened || paidBy) return confirm();
    if (isOpen.current) return;
    isOpen.current = true;
    setBuying(true);
    const isSure = await isMeant(pressed, opened.walletAddress);
    end();
    // The price may have been renewed meanwhile. Without a quote, the screen says why.
    const now = isSure ? readPayment() : undefined;
    if (!now?.quotes?.length) return;
    if (isWorsePrice(now.totals, pressed.totals)) {
      toast({ title: strings('pay.price_changed'), severity: ToastSeverity.Warning });
    } else confirm();
  }
  return { buy: () => void buy(), confirmOnce: (confirm) => void confirmOnce(confirm), isBuying };
}

/** Whether the transaction still waits for this purchase. One for another amount or account no longer fits. */
function isAwaited(
  { amountFiat, caipAssetId, walletAddress }: Omit<TransactionPayFiatCheckout, 'rampsQuote'>,
  { fiatPayment, quotes: [quote] = [] }: TransactionPayData,
): boolean {
  if (!fiatPayment.selectedPaymentMethodId || quote?.strategy !== 'fiat') return false;
  const purchase = readPurchase(quote as TransactionPayQuote<FiatQuote>);
  return (
    amountFiat === fiatPayment.amountFiat &&
    caipAssetId === purchase.assetId &&
    isSameAddress(walletAddress, purchase.walletAddress)
  );
}
