import type { AddressBookEntry } from '@nembra/address-book-controller';
import { areAddressesEqual, type Hex, isEthAddress, isNearlyAddress, toChecksumAddress } from '@nembra/primitives';
import { useQuery } from '@tanstack/react-query';
import { useSelector } from 'react-redux';
import { encodeFunctionData, erc20Abi } from 'viem';
import { CONTACT_ALREADY_SAVED, SYMBOL_ERROR } from '~/constants/error';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectContacts } from '~/selectors/addressBookController';
import { isEnsName, resolveEnsName } from '~/util/ens';
import { getUpToDateProvider } from '~/util/transactions';
import { isVornDistribution } from '~/util/vorn';

export type AddressCheck = {
  /** The checksummed address to save. Present only if the check of the current text has passed. */
  readyAddress?: Hex;
  /** The address that a typed ENS name resolves to. */
  toEnsAddress?: Hex;
  /** An error code or a text. Together with `readyAddress` it is only a warning. */
  addressError?: string;
  isChecking?: boolean;
};

// Results are not cached, because a name may resolve to another address tomorrow.
const ASK_ANEW = { gcTime: 0, staleTime: 0, retry: false, networkMode: 'always' } as const;

/** Checks a contact's typed address or name on a chain. The edited contact does not count as a duplicate of itself. */
export function useAddressCheck(text: string, chainId: string, edited: AddressBookEntry | undefined): AddressCheck {
  const contacts = useSelector(selectContacts);
  const accounts = useSelector(selectInternalAccounts);
  const isName = isEnsName(text);
  const name = useQuery({
    ...ASK_ANEW,
    queryKey: ['contactName', text],
    queryFn: async () => (await resolveEnsName(text)) ?? null,
    enabled: isName,
  });
  const toEnsAddress = name.data ?? undefined;
  const address = isEthAddress(text) ? toChecksumAddress(text) : toEnsAddress;
  // The VORN build accepts token contracts as contacts.
  const token = useQuery({
    ...ASK_ANEW,
    queryKey: ['contactIsToken', chainId, address],
    queryFn: () => hasTokenSymbol(address, chainId),
    enabled: address !== undefined && !isVornDistribution(),
  });

  if (!text) return {};
  if (isName && name.isPending) return { isChecking: true };
  if (!address) {
    if (isName)
      return { addressError: strings(name.isError ? 'address_book.name_lookup_failed' : 'address_book.unknown_name') };
    return {
      addressError: strings(
        isNearlyAddress(text) ? 'multichain_accounts.invalid_address' : 'address_book.invalid_address',
      ),
    };
  }
  const isThis = (other: { address: string }) => areAddressesEqual(other.address, address);
  const isItself = edited !== undefined && isThis(edited) && edited.chainId === chainId;
  const isSaved = accounts.some(isThis) || contacts.some((contact) => contact.chainId === chainId && isThis(contact));
  if (isSaved && !isItself) return { toEnsAddress, addressError: CONTACT_ALREADY_SAVED };
  if (token.isLoading) return { toEnsAddress, isChecking: true };
  return { readyAddress: address, toEnsAddress, addressError: token.data ? SYMBOL_ERROR : undefined };
}

export function describeAddressError(addressError: string): string {
  if (addressError === CONTACT_ALREADY_SAVED) return strings('address_book.address_already_saved');
  if (addressError !== SYMBOL_ERROR) return addressError;
  return [
    strings('transaction.tokenContractAddressWarning_1'),
    strings('transaction.tokenContractAddressWarning_2'),
    strings('transaction.tokenContractAddressWarning_3'),
  ].join('');
}

/** Throws for a contract that is not a token. */
async function hasTokenSymbol(to: Hex | undefined, chainId: string): Promise<boolean> {
  const provider = await getUpToDateProvider(chainId as Hex);
  const data = encodeFunctionData({ abi: erc20Abi, functionName: 'symbol' });
  return (await provider.request({ method: 'eth_call', params: [{ to, data }, 'latest'] })) !== '0x';
}
