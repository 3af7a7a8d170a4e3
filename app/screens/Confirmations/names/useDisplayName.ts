import { areAddressesEqual, type Hex, STAKING_CONTRACT_ADDRESS_BY_CHAINID } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { selectAddressBook } from '~/selectors/addressBookController';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';

/**
 * What the user knows an address as: their own account, a contact, one of our contracts, a token that they hold. What a
 * contract calls itself is no name: a thief would choose it.
 */
export function useDisplayName(address: string, chainId: Hex = '0x0'): { name?: string; image?: string } {
  const token = useSelector((state: RootState) => selectSingleTokenByAddressAndChainId(state, address, chainId));
  const name = useSelector(
    (state: RootState) =>
      selectOwnName(state, address) ||
      selectContactName(state, address, chainId) ||
      getFirstPartyContractName(address, chainId),
  );
  return name ? { name } : { name: token?.name ?? token?.symbol, image: token?.image };
}

function selectOwnName(state: RootState, address: string): string | undefined {
  return selectAccountGroupWithInternalAccounts(state).find(({ accounts }) =>
    accounts.some((account) => areAddressesEqual(account.address, address)),
  )?.metadata.name;
}

function selectContactName(state: RootState, address: string, chainId: Hex): string | undefined {
  return Object.values(selectAddressBook(state)[chainId] ?? {}).find((contact) =>
    areAddressesEqual(contact.address, address),
  )?.name;
}

function getFirstPartyContractName(address: string, chainId: Hex): string | undefined {
  return areAddressesEqual(STAKING_CONTRACT_ADDRESS_BY_CHAINID[chainId], address)
    ? strings('confirm.staking_contract')
    : undefined;
}
