/*
 * Pairs a route name with its parameters as a readonly tuple, which callers spread into
 * `navigate`; `as const` keeps the two positions typed apart.
 */
import { RouteNames } from '~/navigation/routes';
import type { AddressListViewedSource } from '../analytics';

export type AddressListParams = {
  groupId: string;
  title: string;
  source: AddressListViewedSource;
  /** Called once, when the rows are drawn. */
  onLoad?: () => void;
};

export function createAddressListNavigationDetails(params: AddressListParams) {
  return [RouteNames.MULTICHAIN_ACCOUNTS.ADDRESS_LIST, params] as const;
}

/**
 * `chainId` may be a hex or a CAIP id, as the screen converts it.
 */
export type ShareAddressQRParams = { groupId: string; chainId: string };

export function createShareAddressQRNavigationDetails(params: ShareAddressQRParams) {
  return [RouteNames.MULTICHAIN_ACCOUNTS.SHARE_ADDRESS_QR, params] as const;
}
