import { isTerminalOrderStatus } from '@nembra/ramps-controller';
import type { FiatQuote, TransactionPayFiatPayment, TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isPaidOrder, readCheckoutOrder, startHeadlessBuy } from '~/components/UI/Ramp';
import { SECOND } from '~/constants/time';
import { Engine } from '~/core/Engine';
import { useConfirmationContext, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { useTransactionPayFiatPayment } from '../state/payData';
import { askAboutCheckout } from './askAboutCheckout';
import { getRampSurface } from './getFiatFunnelRampSurface';
import { readPurchase } from './useRampsQuoteOfPayment';

const LOOK_AGAIN_MS = 5 * SECOND;

/**
 * Buys what pays for the transaction, over its confirmation. Once there is an order the transaction confirms itself: the
 * user has agreed to the whole by then.
 */
export function useFiatPurchase(): { buy(): void; isBuying: boolean } {
  const { id: transactionId, type } = useTransactionMetadataOrThrow();
  const { setHeadlessBuyError } = useConfirmationContext();
  const [isBuying, setBuying] = useState(false);
  const isOpen = useRef(false);
  const { checkout, orderId } = useTransactionPayFiatPayment() ?? {};

  const readPayment = () => Engine.context.TransactionPayController.state.transactionData[transactionId];
  const change = (callback: (payment: TransactionPayFiatPayment) => void) =>
    Engine.context.TransactionPayController.updateFiatPayment({ transactionId, callback });
  const end = () => {
    isOpen.current = false;
    setBuying(false);
  };

  /** Goes on with an order that was paid on a page before the user left it, and tells how that stands. */
  async function takeUpCheckout(): Promise<'taken' | 'paid' | 'open' | 'none'> {
    const left = readPayment()?.fiatPayment.checkout;
    if (!left) return 'none';
    const order = await readCheckoutOrder(left);
    const { fiatPayment, isLoading, quotes = [] } = readPayment() ?? {};
    // The user may have opened another page meanwhile, or have closed the confirmation.
    if (!order || fiatPayment?.checkout !== left) return 'open';
    if (!isPaidOrder(order)) return isTerminalOrderStatus(order.status) ? 'none' : 'open';
    const { amountFiat, selectedPaymentMethodId } = fiatPayment;
    // What it bought was meant for another amount.
    if (!selectedPaymentMethodId || amountFiat !== left.amountFiat) return 'paid';
    if (isLoading || quotes[0]?.strategy !== 'fiat') return 'open';
    const { rampsQuote, caipAssetId } = left;
    change((payment) => Object.assign(payment, { orderId: order.providerOrderId, rampsQuote, caipAssetId }));
    return 'taken';
  }

  const isWatching = checkout !== undefined && !orderId && !isBuying;
  const look = useEffectEvent(() => {
    if (!isOpen.current) void takeUpCheckout();
  });
  useEffect(() => {
    if (!isWatching) return;
    look();
    const timer = setInterval(() => look(), LOOK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [isWatching]);

  async function buy(): Promise<void> {
    // What the controller holds now is what the user has read; the button has made sure of that.
    const { quotes: [quote] = [], fiatPayment } = readPayment() ?? {};
    if (isOpen.current || !fiatPayment || quote?.strategy !== 'fiat') return;
    isOpen.current = true;
    setBuying(true);
    setHeadlessBuyError(undefined);
    const { amountFiat, selectedPaymentMethodId } = fiatPayment;
    const earlier = await takeUpCheckout();
    if (earlier === 'taken') return end();
    const isMeant = earlier === 'none' || (await askAboutCheckout(fiatPayment.checkout, earlier));
    const now = readPayment()?.fiatPayment;
    const isUnchanged = now?.amountFiat === amountFiat && now?.selectedPaymentMethodId === selectedPaymentMethodId;
    if (!isMeant || !isUnchanged || now?.orderId) return end();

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
            payment.checkout = { ...opened, ...bought, amountFiat };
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
  return { buy: () => void buy(), isBuying };
}
