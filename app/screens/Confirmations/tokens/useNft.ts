import type { Nft } from '@nembra/nft-controller';
import type { Hex } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectNft } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import { useConfirmationRequest } from '../request/useConfirmationRequest';

/** What the wallet knows of an NFT on the network of the confirmation: only of those that the account owns. */
export function useNft(address: Hex | undefined, tokenId: bigint | undefined): Nft | undefined {
  const { chainId } = useConfirmationRequest();
  return useSelector((state: RootState) =>
    address && chainId && tokenId !== undefined
      ? selectNft(state, { address, chainId, tokenId: tokenId.toString() })
      : undefined,
  );
}
