import type { TransactionPayFiatCheckout } from '@nembra/transaction-pay-controller';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { getQuoteProviderName } from '~/util/ramps';
import { formatUsd } from '../amount/amounts';

/** Whether somebody who has left a provider's page means to pay on another one. */
export function askAboutCheckout(
  checkout: TransactionPayFiatCheckout | undefined,
  state: 'paid' | 'open',
): Promise<boolean> {
  if (!checkout) return Promise.resolve(true);
  const { rampsQuote } = checkout;
  const texts =
    state === 'paid'
      ? {
          title: strings('pay.paid_checkout.title'),
          message: strings('pay.paid_checkout.description', { amount: formatUsd(rampsQuote.quote.amountIn) }),
          no: strings('pay.paid_checkout.not_now'),
          yes: strings('pay.paid_checkout.buy'),
        }
      : {
          title: strings('pay.left_checkout.title'),
          message: strings('pay.left_checkout.description', { provider: getQuoteProviderName(rampsQuote) }),
          no: strings('pay.left_checkout.wait'),
          yes: strings('pay.left_checkout.pay'),
        };
  return new Promise((resolve) =>
    showAlert({
      title: texts.title,
      message: texts.message,
      cancelable: false,
      onDropped: () => resolve(false),
      buttons: [
        { text: texts.no, style: 'cancel', onPress: () => resolve(false) },
        { text: texts.yes, onPress: () => resolve(true) },
      ],
    }),
  );
}
