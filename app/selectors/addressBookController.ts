import type { AddressBook, AddressBookEntry } from '@nembra/address-book-controller';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { createDeepEqualSelector } from './createDeepEqualSelector';

/** The key under which the wallet's own accounts are stored. */
const OWN_ACCOUNTS = '*';

const NO_CONTACTS: AddressBook = Object.freeze({});

export const selectAddressBookControllerState = (state: RootState) =>
  state.engine.backgroundState.AddressBookController;

/** Contacts by hex chain id, then by checksummed address. */
export const selectAddressBook = (state: RootState) =>
  selectAddressBookControllerState(state)?.addressBook ?? NO_CONTACTS;

export const selectAddressBookByChain = createDeepEqualSelector(
  [selectAddressBook, (_: RootState, chainId: string) => chainId],
  (addressBook, chainId): AddressBookEntry[] => Object.values(addressBook[chainId] ?? {}),
);

/** The contacts of all chains in one list. */
export const selectContacts = createSelector([selectAddressBook], (addressBook): AddressBookEntry[] =>
  Object.entries(addressBook).flatMap(([chainId, contacts]) =>
    chainId === OWN_ACCOUNTS ? [] : Object.values(contacts),
  ),
);

/** By chain id, addresses that have a different name on another chain, where they may belong to someone else. */
export const selectAmbiguousAddresses = createSelector([selectContacts], (contacts) => {
  const names = new Map<string, Set<string>>();
  for (const { address, name } of contacts) names.set(address, (names.get(address) ?? new Set<string>()).add(name));
  const byChainId: Record<string, string[]> = {};
  for (const { address, chainId } of contacts) {
    if (names.get(address)?.size !== 1) byChainId[chainId] = [...(byChainId[chainId] ?? []), address];
  }
  return byChainId;
});
