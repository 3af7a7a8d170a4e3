/*
 * Shows what kind of account the transaction turns the sender into and, for an upgrade, which
 * contract will run it.
 */
import { strings } from '~/locales/i18n';
import { AlertRow } from '../alerts/AlertRow';
import { RowAlertKey } from '../alerts/types';
import { Name } from '../names/Name';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { InfoRow } from '../rows/InfoRow';
import { InfoRowDivider, InfoSection } from '../rows/InfoSection';
import { readAccountTypeChange } from './readAccountTypeChange';

export function AccountTypeChangeRow() {
  const change = readAccountTypeChange(useTransactionMetadataRequest());
  // Without a change the AlertRow is not mounted either, so an alert about this field counts as
  // stray and goes to the banner or, if blocking, above the buttons.
  if (!change) return null;
  return (
    <InfoSection>
      <AlertRow field={RowAlertKey.AccountTypeUpgrade} label={strings('confirm.account_type.becomes')}>
        {strings(change.isDowngrade ? 'confirm.account_type.standard' : 'confirm.account_type.smart')}
      </AlertRow>
      {change.isDowngrade ? null : (
        <InfoRow label={strings('confirm.account_type.run_by')}>
          <Name address={change.delegationAddress} />
        </InfoRow>
      )}
      <InfoRowDivider />
    </InfoSection>
  );
}
