import type { ByAccountAndChain, Nft, NftContract, NftIdentity } from '@nembra/nft-controller';
import { type Hex, isSameAddress } from '@nembra/primitives';
import { createSelector } from 'reselect';
import type { RootState } from '~/store/types';
import { selectSelectedAccountGroupEvmInternalAccount } from './accountTreeController';

const NONE: ByAccountAndChain<never> = Object.freeze({});
const NO_NFTS: Nft[] = [];

export const selectAllNfts = (state: RootState): ByAccountAndChain<Nft> =>
  state.engine.backgroundState.NftController?.allNfts ?? NONE;
const selectAllNftContracts = (state: RootState): ByAccountAndChain<NftContract> =>
  state.engine.backgroundState.NftController?.allNftContracts ?? NONE;

/** The address that holds the user's NFTs. While a network such as Solana is active, it is not the selected account's. */
export const selectNftOwner = (state: RootState): string | undefined =>
  selectSelectedAccountGroupEvmInternalAccount(state)?.address;

/** The NFTs of one account on one chain. The default is the selected account. */
export function selectAllCollectiblesByChain(state: RootState, chainId: Hex, owner = selectNftOwner(state)): Nft[] {
  return (owner && selectAllNfts(state)[owner.toLowerCase()]?.[chainId]) || NO_NFTS;
}

/** Creates a selector for the accounts' NFTs by chain. Empty without chains or accounts. */
export const makeSelectMultichainCollectiblesByEnabledNetworks = (
  chainIds: readonly Hex[] | undefined,
  addresses: readonly string[] | undefined,
) =>
  createSelector([selectAllNfts], (all): Record<Hex, Nft[]> => {
    const owners = addresses?.map((address) => all[address.toLowerCase()]) ?? [];
    return Object.fromEntries(
      (chainIds ?? []).map((chainId) => [chainId, owners.flatMap((chains) => chains?.[chainId] ?? [])]),
    );
  });

/** The wallet's record of an NFT; undefined if the wallet does not list it. */
export function selectNft(
  state: RootState,
  { address, tokenId, chainId }: NftIdentity,
  owner?: string,
): Nft | undefined {
  return selectAllCollectiblesByChain(state, chainId, owner).find(
    (nft) => nft.tokenId === tokenId && isSameAddress(nft.address, address),
  );
}

/** The name that the NFT's contract reports. It is not verified. */
export function selectNftContractName(state: RootState, { address, chainId }: NftIdentity): string | undefined {
  const owner = selectNftOwner(state)?.toLowerCase() ?? '';
  const contracts = selectAllNftContracts(state)[owner]?.[chainId];
  return contracts?.find((contract) => isSameAddress(contract.address, address))?.name;
}
