export { getAvatarAccountVariant } from '~/component-library/components/Avatars/getAvatarAccountVariant';
export { MultichainAccountActions } from './actions/MultichainAccountActions';
export { AddressCopy } from './addresses/AddressCopy';
export { AddressList } from './addresses/AddressList';
export { copyAddress } from './addresses/copyAddress';
export { listGroupAddresses } from './addresses/listGroupAddresses';
export { MultichainAddressRowsList } from './addresses/MultichainAddressRowsList';
export {
  createAddressListNavigationDetails,
  createShareAddressQRNavigationDetails,
} from './addresses/navigationDetails';
export { openReceive } from './addresses/openReceive';
export { ShareAddressQR } from './addresses/ShareAddressQR';
export {
  AddressListViewedSource,
  getAddressListViewedAccountType,
  getQrCodeViewedAccountType,
  trackAccountRenamed,
  trackAddressListViewed,
  trackQrCodeViewed,
} from './analytics';
export { tryPrivateKeyImport } from './import/tryPrivateKeyImport';
export { hasPrivateKey } from './keys/exportPrivateKeys';
export { AccountCell } from './list/AccountCell';
export { AccountListCell } from './list/AccountListCell';
export { MultichainAccountSelectorList } from './list/MultichainAccountSelectorList';
export { useAccountsOperationsLoadingStates } from './list/useAccountsOperationsLoadingStates';
export { resetToWalletHome } from './resetToWalletHome';
export { SectionRow } from './SectionRow';
export { AccountPickerSheet } from './selector/AccountPickerSheet';
export { AccountSelector, AccountSelectorSkeleton } from './selector/AccountSelector';
export { AccountSelectorScreen, createAccountSelectorNavDetails } from './selector/AccountSelectorScreen';
export { AddressSelector } from './selector/AddressSelector';
export { MultichainAddWalletActions } from './selector/MultichainAddWalletActions';
export { PickerAccount } from './selector/PickerAccount';
export { SelectedAccountButton } from './selector/SelectedAccountButton';
