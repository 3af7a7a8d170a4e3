import { BannerAlert, BannerAlertSeverity } from '@nembra/design-system';
import { isObject } from '@nembra/primitives';
import { strings } from '~/locales/i18n';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getVornReturnToSourceStage, isVornOrderBurnTransaction } from '~/util/vorn';
import { VornProgrammeSelectorsIDs } from './testIds';

/** On the confirmation of an order's payment: which one it is of how many, and that its tokens are burned. */
export function VornPaymentNotice() {
  const transaction = useTransactionMetadataRequest();
  if (getVornReturnToSourceStage(transaction?.actionId) !== 'order-payment') return null;
  const payment = transaction?.transferInformation?.payment;
  const { position, count } = isObject(payment) ? payment : {};
  const lines = [
    Number(count) > 1
      ? strings('vorn.payment.of_order', { position: String(position), count: String(count) })
      : strings('vorn.payment.only'),
    ...(isVornOrderBurnTransaction(transaction) ? [strings('vorn.payment.burned')] : []),
  ];
  return (
    <BannerAlert
      severity={BannerAlertSeverity.Neutral}
      description={lines.join(' ')}
      twClassName="mb-6"
      testID={VornProgrammeSelectorsIDs.PAYMENT}
    />
  );
}
