import type { Nft } from '@nembra/nft-controller';
import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectNft } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { useConfirmationRequest } from '../request/useConfirmationRequest';

/** The stored data of an NFT on the confirmation's network; only NFTs of the requested account are found. */
export function useNft(address: Hex | undefined, tokenId: bigint | undefined): Nft | undefined {
  const { chainId, from } = useConfirmationRequest();
  return useSelector((state: RootState) =>
    address && chainId && tokenId !== undefined
      ? selectNft(state, { address, chainId, tokenId: tokenId.toString() }, from)
      : undefined,
  );
}
