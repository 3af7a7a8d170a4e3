import { strings } from '~/locales/i18n';
import { InfoRow } from '~/screens/Confirmations';

/** Shown instead of an account's name, because the money account is in no account list. */
export const MoneyAccountPayerRow = () => <InfoRow label={strings('pay.from')}>{strings('pay.money_account')}</InfoRow>;
