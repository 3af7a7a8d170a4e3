import type { Hex } from '@nembra/primitives';
import { NftMediaView } from '~/components/UI/NftMedia';
import { useNft } from './useNft';

/** The image of an NFT that the account owns; renders nothing for any other. */
export function NftThumbnail({ address, tokenId }: { address?: Hex; tokenId?: bigint }) {
  const nft = useNft(address, tokenId);
  return nft ? <NftMediaView collectible={nft} tiny /> : null;
}
