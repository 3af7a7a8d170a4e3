import type { Nft } from '@nembra/nft-controller';
import { toChecksumAddress } from '@nembra/primitives';
import type { SendAsset } from '../types';

/** The image is left out: the component that draws it first checks whether it may be loaded. */
export function toNftSendAsset({ address, tokenId, chainId, standard, name, balance }: Nft): SendAsset {
  return { address: toChecksumAddress(address), tokenId, chainId, standard, name, ownedCount: balance ?? '1' };
}
