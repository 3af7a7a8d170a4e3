import { resemblesAddress } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { selectAddressBook } from '~/selectors/addressBookController';
import { useSendContext, useSendType } from '../SendContext';

export type Contact = { contactName: string; address: string };

/** The contacts on the send's network that can receive the asset. The address book contains only EVM addresses. */
export function useContacts(): Contact[] {
  const { chainId } = useSendContext();
  const { isNonEvmSendType } = useSendType();
  const addressBook = useSelector(selectAddressBook);
  return useMemo(() => {
    if (isNonEvmSendType || !chainId) return [];
    const contacts = new Map<string, Contact>();
    for (const { address, name } of Object.values(addressBook[chainId] ?? {})) {
      if (!contacts.has(address) && canReceive(address)) contacts.set(address, { contactName: name, address });
    }
    return [...contacts.values()];
  }, [addressBook, chainId, isNonEvmSendType]);
}

function canReceive(address: string): boolean {
  const isAddress = address.startsWith('0x') && resemblesAddress(address);
  return isAddress && !LOWER_CASED_BURN_ADDRESSES.includes(address.toLowerCase());
}
