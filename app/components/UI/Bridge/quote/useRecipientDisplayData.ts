/*
 * Looks up which account group holds the present recipient address and returns its name with the
 * shortened address. An address outside these groups still gives a text, but an empty name.
 */
import { isSameAddress } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import {
  selectAccountGroupWithInternalAccounts,
  selectSelectedAccountGroupId,
} from '~/selectors/accountTreeController';
import { renderShortAddress } from '~/util/address';
import { selectDestWalletAddress } from './tradeRequest';

export function useRecipientDisplayData(): { accountName: string; recipientText: string } {
  const address = useSelector(selectDestWalletAddress);
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  const selectedId = useSelector(selectSelectedAccountGroupId);
  const owners = groups.filter(({ accounts }) =>
    accounts.some((account) => account.address === address || isSameAddress(account.address, address ?? '')),
  );
  // Several groups may contain the same address. The selected one wins then, otherwise the first
  // in the list.
  const owner = owners.find(({ id }) => id === selectedId) ?? owners[0];
  return { accountName: owner?.metadata.name ?? '', recipientText: address ? renderShortAddress(address) : '' };
}
