import type { ComponentType } from 'react';
import { RouteNames } from '~/navigation/routes';
import { AddressList } from './addresses/AddressList';
import { ShareAddressQR } from './addresses/ShareAddressQR';
import { AccountSelectorScreen } from './selector/AccountSelectorScreen';

/** The screens of this room, for the navigator that holds them. */
export const ACCOUNT_SCREENS: Record<string, ComponentType> = {
  [RouteNames.MULTICHAIN_ACCOUNTS.ACCOUNT_SELECTOR]: AccountSelectorScreen,
  [RouteNames.MULTICHAIN_ACCOUNTS.ADDRESS_LIST]: AddressList,
  [RouteNames.MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR]: ShareAddressQR,
};
