import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { formatUsd } from '~/util/amounts';
import type { LeftCheckout } from './findLeftCheckout';

/**
 * Asks a user who has left a provider's page whether to pay again. Resolves to the answer. `isAwaited` tells whether the
 * earlier purchase still pays for this transaction, which then continues by itself.
 */
export function askAboutCheckout(
  { checkout: { amountIn, providerName: provider }, isPaid }: LeftCheckout,
  { isAwaited }: { isAwaited: boolean },
): Promise<boolean> {
  const texts = isPaid
    ? {
        title: strings('pay.paid_checkout.title'),
        message: strings('pay.paid_checkout.description', { amount: formatUsd(amountIn) }),
        yes: strings('pay.paid_checkout.pay'),
      }
    : {
        title: strings('pay.left_checkout.title'),
        message: strings(`pay.left_checkout.${isAwaited ? 'description' : 'description_changed'}`, { provider }),
        yes: strings('pay.left_checkout.pay'),
      };
  const no = strings(isPaid || !isAwaited ? 'pay.paid_checkout.not_now' : 'pay.left_checkout.wait');
  return new Promise((resolve) =>
    showAlert({
      title: texts.title,
      message: texts.message,
      cancelable: false,
      onDropped: () => resolve(false),
      buttons: [
        { text: no, style: 'cancel', onPress: () => resolve(false) },
        { text: texts.yes, onPress: () => resolve(true) },
      ],
    }),
  );
}
