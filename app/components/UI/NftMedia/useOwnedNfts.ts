import type { Nft } from '@nembra/nft-controller';
import type { Hex } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { useNetworkEnablement } from '~/hooks/useNetworkEnablement';
import { selectSelectedAccountGroupWithInternalAccountsAddresses } from '~/selectors/accountTreeController';
import { selectEVMEnabledNetworks } from '~/selectors/networkEnablementController';
import { makeSelectMultichainCollectiblesByEnabledNetworks } from '~/selectors/nftController';

/** The selected account's NFTs on all popular networks, whether or not these are enabled. */
export function useOwnedNfts(): Nft[] {
  return useNftsOn(useNetworkEnablement().popularNetworks);
}

/** The selected account's NFTs on the enabled networks. */
export function useShownNfts(): Nft[] {
  return useNftsOn(useSelector(selectEVMEnabledNetworks) as Hex[]);
}

function useNftsOn(chainIds: readonly Hex[]): Nft[] {
  const addresses = useSelector(selectSelectedAccountGroupWithInternalAccountsAddresses);
  const chains = chainIds.join();
  const select = useMemo(
    () =>
      makeSelectMultichainCollectiblesByEnabledNetworks(
        chains ? (chains.split(',') as Hex[]) : undefined,
        addresses.length > 0 ? addresses : undefined,
      ),
    [chains, addresses],
  );
  const lists = useSelector(select);
  return useMemo(
    () =>
      Object.values(lists)
        .flat()
        .filter(({ isCurrentlyOwned }) => isCurrentlyOwned === true),
    [lists],
  );
}
