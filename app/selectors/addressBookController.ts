import type { AddressBookControllerState } from '@nembra/address-book-controller';
import type { RootState } from '~/store/types';

const NO_CONTACTS: AddressBookControllerState['addressBook'] = Object.freeze({});

/** The contacts by chain id and address. */
export const selectAddressBook = (state: RootState) =>
  state.engine.backgroundState.AddressBookController?.addressBook ?? NO_CONTACTS;
