import { ToastSeverity, toast } from '@nembra/design-system';
import { isSameAddress } from '@nembra/primitives';
import { isTerminalOrderStatus } from '@nembra/ramps-controller';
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
import { isWorsePrice } from '../state/isWorsePrice';
import { useTransactionPayFiatPayment } from '../state/payData';
import { askAboutCheckout, type LeftCheckout } from './askAboutCheckout';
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

  /**
   * Continues with an order that was paid on a page which the user then left. Otherwise returns the most relevant
   * unpaid page.
   */
  async function takeUpCheckout(isStillWanted = () => true): Promise<LeftCheckout | 'taken' | undefined> {
    const left = readPayment()?.fiatPayment.checkouts ?? [];
    const orders = await Promise.all(left.map((checkout) => readCheckoutOrder(checkout)));
    const payment = readPayment();
    if (!payment || !isStillWanted()) return undefined;
    if (payment.fiatPayment.orderId) return 'taken';
    const found = left
      .map((checkout, index) => ({ checkout, order: orders[index], isAwaited: isAwaited(checkout, payment) }))
      .map(({ order, ...rest }) => ({ ...rest, order, isPaid: order !== undefined && isPaidOrder(order) }))
      .filter(({ order, isPaid }) => isPaid || !order || !isTerminalOrderStatus(order.status));
    const bought = found.find((one) => one.isPaid && one.isAwaited);
    if (!bought?.order) return found.findLast(({ isPaid }) => isPaid) ?? found.at(-1);
    // The transaction continues by itself when its price has loaded.
    if (payment.isLoading) return { ...bought, isPaid: false };
    const { providerOrderId } = bought.order;
    const { rampsQuote, caipAssetId } = bought.checkout;
    change((fiatPayment) => Object.assign(fiatPayment, { orderId: providerOrderId, rampsQuote, caipAssetId }));
    return 'taken';
  }

  const isWatching = checkouts !== undefined && !orderId && !isBuying;
  const look = () => {
    // While another provider's page is open, an earlier payment must not confirm the transaction below it.
    if (!isOpen.current) void takeUpCheckout(() => !isOpen.current);
  };
  useInterval(look, { delay: isWatching ? LOOK_AGAIN_MS : undefined, immediate: true });

  /** The page for which the user has said that they did not pay. */
  const unpaid = useRef<TransactionPayFiatCheckout>(undefined);
  /**
   * Whether the user still wants to make the payment for which they pressed the button, and no earlier purchase has paid
   * for it.
   */
  async function isMeant(pressed: TransactionPayData): Promise<boolean> {
    // The user may return to the amount while the orders are being read.
    const left = await takeUpCheckout(() => isMounted.current);
    if (left === 'taken' || !isMounted.current) return false;
    if (left && (left.isPaid || left.checkout !== unpaid.current)) {
      if (!(await askAboutCheckout(left))) return false;
      unpaid.current = left.checkout;
    }
    const now = readPayment();
    return isMounted.current && now !== undefined && !now.fiatPayment.orderId && isSamePayment(pressed, now);
  }

  async function buy(): Promise<void> {
    // The button has already checked that the controller's data match what the user has read.
    const pressed = readPayment();
    const { quotes: [quote] = [] } = pressed ?? {};
    if (isOpen.current || !pressed || quote?.strategy !== 'fiat') return;
    isOpen.current = true;
    setBuying(true);
    setHeadlessBuyError(undefined);
    if (!(await isMeant(pressed))) return end();

    const { amountFiat } = pressed.fiatPayment;
    const { rampsQuote, assetId, walletAddress } = readPurchase(quote as TransactionPayQuote<FiatQuote>);
    const bought = { rampsQuote, caipAssetId: assetId };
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
        onCheckoutOpened: (opened) =>
          change((payment) => {
            payment.checkouts = [...(payment.checkouts ?? []), { ...opened, ...bought, amountFiat }];
          }),
        onOrderCreated: (id) => change((payment) => Object.assign(payment, { orderId: id, ...bought })),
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
    if (!pressed?.fiatPayment.checkouts || pressed.fiatPayment.orderId) return confirm();
    if (isOpen.current) return;
    isOpen.current = true;
    setBuying(true);
    const isSure = await isMeant(pressed);
    end();
    // The price may have been renewed meanwhile. Without a quote, the screen says why.
    const now = readPayment();
    if (!isSure || !now?.quotes?.length) return;
    if (isWorsePrice(now.totals, pressed.totals)) {
      toast({ title: strings('pay.price_changed'), severity: ToastSeverity.Warning });
    } else confirm();
  }
  return { buy: () => void buy(), confirmOnce: (confirm) => void confirmOnce(confirm), isBuying };
}

/** Whether the transaction still waits for this purchase. One for another amount or account no longer fits. */
function isAwaited(
  { amountFiat, caipAssetId, walletAddress }: TransactionPayFiatCheckout,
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
