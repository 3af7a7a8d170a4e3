/** Keeps the user's contacts. */

export {
  type AddressBook,
  AddressBookController,
  type AddressBookControllerActions,
  type AddressBookControllerEvents,
  type AddressBookControllerMessenger,
  type AddressBookControllerState,
  type AddressBookEntry,
  getDefaultAddressBookControllerState,
} from './AddressBookController';
