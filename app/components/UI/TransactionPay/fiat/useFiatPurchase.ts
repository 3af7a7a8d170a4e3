import type { FiatQuote, TransactionPayQuote } from '@nembra/transaction-pay-controller';
import { useRef, useState } from 'react';
import { startHeadlessBuy } from '~/components/UI/Ramp';
import { Engine } from '~/core/Engine';
import { useConfirmationContext, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { getRampSurface } from './getFiatFunnelRampSurface';
import { readPurchase } from './useRampsQuoteOfPayment';

/**
 * Buys what pays for the transaction, over its confirmation. Once there is an order the transaction confirms itself: the
 * user has agreed to the whole by then.
 */
export function useFiatPurchase(): { buy(): void; isBuying: boolean } {
  const { id: transactionId, type } = useTransactionMetadataOrThrow();
  const { setHeadlessBuyError } = useConfirmationContext();
  const [isBuying, setBuying] = useState(false);
  const isOpen = useRef(false);

  const end = () => {
    isOpen.current = false;
    setBuying(false);
  };

  function buy(): void {
    const { TransactionPayController } = Engine.context;
    // What the controller holds now is what the user has read; the button has made sure of that.
    const [quote] = TransactionPayController.state.transactionData[transactionId]?.quotes ?? [];
    if (isOpen.current || quote?.strategy !== 'fiat') return;
    isOpen.current = true;
    setBuying(true);
    setHeadlessBuyError(undefined);
    const { rampsQuote, assetId, walletAddress } = readPurchase(quote as TransactionPayQuote<FiatQuote>);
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
        onOrderCreated: (orderId) =>
          TransactionPayController.updateFiatPayment({
            transactionId,
            callback: (payment) => Object.assign(payment, { orderId, rampsQuote, caipAssetId: assetId }),
          }),
        onError: ({ message }) => {
          setHeadlessBuyError(message);
          end();
        },
        onClose: end,
      },
    );
  }
  return { buy, isBuying };
}
