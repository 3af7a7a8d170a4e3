/*
 * Describes how to build the address book controller; its messenger delegates nothing from other
 * namespaces, so the controller works on its own state alone.
 */
import {
  AddressBookController,
  type AddressBookControllerMessenger,
  type AddressBookControllerState,
} from '@nembra/address-book-controller';
import { Messenger, type RootMessenger } from '@nembra/controller-host';

export const addressBookController = {
  name: 'AddressBookController',
  getMessenger: (parent: RootMessenger): AddressBookControllerMessenger =>
    new Messenger({ namespace: 'AddressBookController', parent }),
  init: (request: { state?: AddressBookControllerState; messenger: AddressBookControllerMessenger }) =>
    new AddressBookController(request),
} as const;
