import { getHexEvmChainId, renderShortAddress, toFormattedAddress, ZERO_ADDRESS } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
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
export const useAddressNames = () => useSelector(selectGetAddressName);

export const shortenAddress = (address: string) => renderShortAddress(toFormattedAddress(address));

/** The words for a token that has no sender, because it was created by its own contract. Undefined for any other. */
export const describeMint = (from: string | undefined): string | undefined =>
  from === ZERO_ADDRESS ? strings('activity.newly_minted') : undefined;
