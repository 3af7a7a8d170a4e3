import { strings } from '~/locales/i18n';
import { InfoRow, Name, useTransactionMetadataOrThrow } from '~/screens/Confirmations';
import { readWithdrawnPayment } from '~/util/money';

/** In the place of an account's name: the money account stands in no list. */
export const MoneyAccountPayerRow = () => <InfoRow label={strings('pay.from')}>{strings('pay.money_account')}</InfoRow>;

/** To whom the money goes. */
export function MoneyReceiverRow() {
  const recipient = readWithdrawnPayment(useTransactionMetadataOrThrow())?.recipient;
  return recipient ? (
    <InfoRow label={strings('confirm.label.to')} testID="money-receiver-row">
      <Name address={recipient} />
    </InfoRow>
  ) : null;
}
