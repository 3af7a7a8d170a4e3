/*
 * Renders a confirmation row with the recipient read from the current transaction's withdrawn
 * payment, and renders nothing when the payment or its recipient is absent.
 */
import { strings } from '~/locales/i18n';
import { InfoRow, Name, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { readWithdrawnPayment } from '~/util/money';

/** Shows the recipient of the money. */
export function MoneyReceiverRow() {
  const recipient = readWithdrawnPayment(useTransactionMetadataOrThrow())?.recipient;
  return recipient ? (
    <InfoRow label={strings('confirm.label.to')} testID="money-receiver-row">
      <Name address={recipient} />
    </InfoRow>
  ) : null;
}
