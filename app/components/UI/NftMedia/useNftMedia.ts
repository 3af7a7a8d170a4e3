import { type Nft, readMediaUri, toFetchableUrl } from '@nembra/nft-controller';
import { isIPFSUri } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectDisplayNftMedia, selectIpfsGatewayUrl } from '~/selectors/preferencesController';

export type NftMedia = {
  /** Both may be asked for. */
  pictureUrl?: string;
  videoUrl?: string;
  /** Its address does not tell what it is: maybe a film, where it cannot be drawn. */
  unnamedUrl?: string;
  /** Which of the user's settings keeps it from being shown. */
  blockedBy?: 'media' | 'ipfs';
};

export type ShownNft = Pick<Nft, 'address' | 'tokenId' | 'chainId'> & Partial<Nft>;

const UNNAMED = /^(?!data:)[^?#]*\/[^/.?#]*(?:[?#]|$)/i;
const VIDEO = /^data:video\/|\.(mp4|m4v|mov|webm|ogv)(?:[?#]|$)/i;

/** Where the media of an NFT can be had, as far as the user lets anybody be asked for it. */
export function useNftMedia(nft: ShownNft, { small = false } = {}): NftMedia {
  const isAllowed = useSelector(selectDisplayNftMedia);
  const gatewayUrl = useSelector(selectIpfsGatewayUrl);
  const picture = (small && nft.imagePreview) || getNftImage(nft.image) || getNftImage(nft.imageOriginal);
  const video = [nft.animation, picture].find((uri) => uri && VIDEO.test(uri));
  const needsGateway = isIPFSUri(picture ?? nft.tokenURI);
  if (needsGateway && !gatewayUrl) return { blockedBy: 'ipfs' };
  if (!isAllowed) return { blockedBy: needsGateway ? 'ipfs' : 'media' };
  return {
    pictureUrl: picture === video ? undefined : toUrl(picture, gatewayUrl),
    videoUrl: toUrl(video, gatewayUrl),
    unnamedUrl: toUrl(
      [nft.animation, picture].find((uri) => uri && UNNAMED.test(uri)),
      gatewayUrl,
    ),
  };
}

/** An address that can be drawn; nothing for a script, a file of the phone or anything else. */
export const getNftImage = (image: string | undefined): string | undefined => readMediaUri(image);

function toUrl(uri: string | undefined, gatewayUrl: string | undefined): string | undefined {
  return uri?.startsWith('data:') ? uri : uri && toFetchableUrl(uri, gatewayUrl);
}
