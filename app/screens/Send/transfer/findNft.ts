import type { Nft } from '@nembra/nft-controller';
import { isHex } from '@nembra/primitives';
import { selectNft } from '~/selectors/nftController';
import type { RootState } from '~/store/types';
import type { SendAsset } from '../types';

export function findNft(state: RootState, { address, chainId, tokenId }: SendAsset): Nft | undefined {
  return tokenId !== undefined && isHex(address) && isHex(chainId)
    ? selectNft(state, { address, chainId, tokenId })
    : undefined;
}
