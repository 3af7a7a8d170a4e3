export { ContactAddressList, type ContactAddressListProps } from './list/ContactAddressList';
