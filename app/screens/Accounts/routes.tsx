import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { AddressList } from './addresses/AddressList';
import { ShareAddressQR } from './addresses/ShareAddressQR';
import { AccountSelectorScreen } from './selector/AccountSelectorScreen';

/** The screens of this room, for the navigator that holds them. */
export const ACCOUNT_SCREENS: ScreenTable = {
  [RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR]: AccountSelectorScreen,
  [RouteNames.MULTICHAIN_ACCOUNTS.ADDRESS_LIST]: AddressList,
  [RouteNames.MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR]: ShareAddressQR,
};
