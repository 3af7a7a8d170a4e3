/*
 * Shows a labelled row with the sender of the transaction being confirmed, falling back to the
 * selected account's address and, without either, to an empty value.
 */
import { EthScope } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { InfoRow, Name, useTransactionMetadataRequest } from '~/screens/Confirmations';
import { getFormattedAddressFromInternalAccount } from '~/selectors/accountsController';
import { selectSelectedInternalAccountByScope } from '~/selectors/accountTreeController';

/** The account that the transaction belongs to, which may not be the selected one. */
export function AccountRow({ label }: { label: string }) {
  const transaction = useTransactionMetadataRequest();
  // The selector returns a function, which is then called with the scope to get the account.
  const selected = useSelector(selectSelectedInternalAccountByScope)(EthScope.Eoa);
  const address = transaction?.txParams.from ?? (selected && getFormattedAddressFromInternalAccount(selected));
  return <InfoRow label={label}>{address ? <Name address={address} /> : ''}</InfoRow>;
}
