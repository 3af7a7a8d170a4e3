import { areAddressesEqual, getHexEvmChainId, renderShortAddress, toFormattedAddress } from '@nembra/primitives';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { useVornConfig } from '~/hooks/useVornConfig';
import { strings } from '~/locales/i18n';
import { selectAccountGroupWithInternalAccounts, selectFullAccountGroupNames } from '~/selectors/accountTreeController';
import { selectAddressBook } from '~/selectors/addressBookController';
import { selectCardFeatureFlag } from '~/selectors/cardController';
import { getOwnContractName } from '~/util/address';

export type GetAddressName = (address: string, chainId: string) => string | undefined;

export const selectGetAddressName = createSelector(
  [selectAccountGroupWithInternalAccounts, selectFullAccountGroupNames, selectAddressBook, selectCardFeatureFlag],
  (groups, groupNames, addressBook, cardFlag): GetAddressName => {
    const names = new Map<string, string | undefined>();
    for (const { id, accounts } of groups) {
      for (const { address } of accounts) names.set(address.toLowerCase(), groupNames.get(id));
    }
    for (const [chainId, contacts] of Object.entries(addressBook)) {
      for (const { address, name } of Object.values(contacts)) names.set(`${chainId}-${address}`.toLowerCase(), name);
    }
    return (address, chainId) => {
      const hexChainId = getHexEvmChainId(chainId);
      return (
        names.get(address.toLowerCase()) ??
        (names.get(`${hexChainId}-${address}`.toLowerCase()) ||
          (hexChainId && getOwnContractName(address, hexChainId, cardFlag)))
      );
    };
  },
);

/** Returns a known name for an address: an account, a contact on that chain, or a contract of the wallet's own features. */
export function useAddressNames(): GetAddressName {
  const getName = useSelector(selectGetAddressName);
  const { chainHex, exchangeAddress, stakingAddress } = useVornConfig({ enabled: false }).data ?? {};
  return useCallback(
    (address, chainId) => {
      const name = getName(address, chainId);
      if (name || !chainHex || getHexEvmChainId(chainId) !== chainHex) return name;
      if (areAddressesEqual(exchangeAddress, address)) return strings('confirm.vorn_exchange');
      return areAddressesEqual(stakingAddress, address) ? strings('confirm.vorn_staking') : undefined;
    },
    [getName, chainHex, exchangeAddress, stakingAddress],
  );
}

export const shortenAddress = (address: string) => renderShortAddress(toFormattedAddress(address));
