import { isSameAddress } from '@nembra/primitives';
import { isTerminalOrderStatus } from '@nembra/ramps-controller';
import type {
  FiatQuote,
  TransactionPayData,
  TransactionPayFiatCheckout,
  TransactionPayFiatPayment,
  TransactionPayQuote,
} from '@nembra/transaction-pay-controller';
import { useRef, useState } from 'react';
import { isPaidOrder, readCheckoutOrder, startHeadlessBuy } from '~/components/UI/Ramp';
import { SECOND } from '~/constants/time';
import { Engine } from '~/core/Engine';
import { useInterval } from '~/hooks/useInterval';
import { useConfirmationContext, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { useTransactionPayFiatPayment } from '../state/payData';
import { askAboutCheckout, type LeftCheckout } from './askAboutCheckout';
import { getRampSurface } from './getFiatFunnelRampSurface';
import { readPurchase } from './useRampsQuoteOfPayment';

const LOOK_AGAIN_MS = 5 * SECOND;

type FiatPurchase = {
  buy(): void;
  /** For a payment with anything else: whoever has left a provider's page may have paid already. */
  confirmOnce(confirm: () => void): void;
  isBuying: boolean;
};

/**
 * Buys what pays for the transaction, over its confirmation. Once there is an order the transaction confirms itself: the
 * user has agreed to the whole by then.
 */
export function useFiatPurchase(): FiatPurchase {
  const { id: transactionId, type } = useTransactionMetadataOrThrow();
  const { setHeadlessBuyError } = useConfirmationContext();
  const [isBuying, setBuying] = useState(false);
  const isOpen = useRef(false);
  const { checkouts, orderId } = useTransactionPayFiatPayment() ?? {};

  const readPayment = () => Engine.context.TransactionPayController.state.transactionData[transactionId];
  const change = (callback: (payment: TransactionPayFiatPayment) => void) =>
    Engine.context.TransactionPayController.updateFiatPayment({ transactionId, callback });
  const end = () => {
    isOpen.current = false;
    setBuying(false);
  };

  /** Goes on with an order that was paid on a page before the user left it. Else gives the page that matters most. */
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
    // It goes on with the price that is on its way.
    if (payment.isLoading) return { ...bought, isPaid: false };
    const { providerOrderId } = bought.order;
    const { rampsQuote, caipAssetId } = bought.checkout;
    change((fiatPayment) => Object.assign(fiatPayment, { orderId: providerOrderId, rampsQuote, caipAssetId }));
    return 'taken';
  }

  const isWatching = checkouts !== undefined && !orderId && !isBuying;
  const look = () => {
    // With another page on its way, what was paid before must not confirm the transaction below that.
    if (!isOpen.current) void takeUpCheckout(() => !isOpen.current);
  };
  useInterval(look, { delay: isWatching ? LOOK_AGAIN_MS : undefined, immediate: true });

  /** The page on which the user says that they haven't paid. */
  const unpaid = useRef<TransactionPayFiatCheckout>(undefined);
  /** Whether the user means to pay what they have read, and nothing has paid for it before. */
  async function isMeant(): Promise<boolean> {
    const before = readPayment()?.fiatPayment;
    const left = await takeUpCheckout();
    if (left === 'taken') return false;
    if (left && (left.isPaid || left.checkout !== unpaid.current)) {
      if (!(await askAboutCheckout(left))) return false;
      unpaid.current = left.checkout;
    }
    const now = readPayment()?.fiatPayment;
    return (
      now !== undefined &&
      !now.orderId &&
      now.amountFiat === before?.amountFiat &&
      now.selectedPaymentMethodId === before?.selectedPaymentMethodId
    );
  }

  async function buy(): Promise<void> {
    // What the controller holds now is what the user has read; the button has made sure of that.
    const { quotes: [quote] = [], fiatPayment } = readPayment() ?? {};
    if (isOpen.current || !fiatPayment || quote?.strategy !== 'fiat') return;
    isOpen.current = true;
    setBuying(true);
    setHeadlessBuyError(undefined);
    if (!(await isMeant())) return end();

    const { amountFiat } = fiatPayment;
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
    const { fiatPayment, quotes } = readPayment() ?? {};
    if (!fiatPayment?.checkouts || fiatPayment.orderId) return confirm();
    if (isOpen.current) return;
    isOpen.current = true;
    setBuying(true);
    const isSure = await isMeant();
    end();
    // After a new price the user reads it first, and presses once more.
    if (isSure && readPayment()?.quotes === quotes) confirm();
  }
  return { buy: () => void buy(), confirmOnce: (confirm) => void confirmOnce(confirm), isBuying };
}

/** What was bought for another amount, or by another account, is no longer what the transaction waits for. */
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
