import type { Nft } from '@nembra/nft-controller';
import { toChecksumAddress } from '@nembra/primitives';
import type { SendAsset } from '../types';

/** Its picture is left out: whoever draws it asks first whether that may be fetched. */
export function toNftSendAsset({ address, tokenId, chainId, standard, name, balance }: Nft): SendAsset {
  return { address: toChecksumAddress(address), tokenId, chainId, standard, name, ownedCount: balance ?? '1' };
}
