import { strings } from '~/locales/i18n';
import { InfoRow } from '~/screens/Confirmations';

/** In the place of an account's name: the money account stands in no list. */
export const MoneyAccountPayerRow = () => <InfoRow label={strings('pay.from')}>{strings('pay.money_account')}</InfoRow>;
