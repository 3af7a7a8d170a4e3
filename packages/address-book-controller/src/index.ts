export * from './AddressBookController';
