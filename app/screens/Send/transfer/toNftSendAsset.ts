import type { Nft } from '@nembra/nft-controller';
import { toChecksumAddress } from '@nembra/primitives';
import { getNftName } from '~/components/UI/NftMedia';
import type { SendAsset } from '../types';

/** The image is left out: the component that draws it first checks whether it may be loaded. */
export function toNftSendAsset(nft: Nft): SendAsset {
  const { address, tokenId, chainId, standard, balance = '1' } = nft;
  return {
    address: toChecksumAddress(address),
    tokenId,
    chainId,
    standard,
    name: getNftName(nft),
    ownedCount: balance,
  };
}
