import { areAddressesEqual, type Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { readTokenTransfer, type Transfer } from '../request/readTransfer';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { useRequestedCalls } from '../request/useRequestedCalls';

export type TakenTransfer = Transfer & { owner: Hex };

/**
 * The transfers that take tokens from another of the user's accounts, which has allowed the sender to do so. The
 * simulation covers only the sender's balances.
 */
export function useTakenTransfers(): TakenTransfer[] {
  const { from } = useConfirmationRequest();
  const accounts = useSelector(selectInternalAccounts);
  return useRequestedCalls().flatMap((call) => {
    const transfer = readTokenTransfer(call);
    const owner = transfer?.owner;
    if (!transfer || !owner || areAddressesEqual(owner, from)) return [];
    return accounts.some(({ address }) => areAddressesEqual(address, owner)) ? [{ ...transfer, owner }] : [];
  });
}
