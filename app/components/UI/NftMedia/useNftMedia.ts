import { type Nft, readMediaUri, toFetchableUrl } from '@nembra/nft-controller';
import { isIPFSUri } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { selectDisplayNftMedia, selectIpfsGatewayUrl } from '~/selectors/preferencesController';

export type NftMedia = {
  /** Both URLs may be requested. */
  pictureUrl?: string;
  videoUrl?: string;
  /** A URL without a known type. It may be a video if it cannot be rendered as an image. */
  unnamedUrl?: string;
  /** The setting that blocks the media. */
  blockedBy?: 'media' | 'ipfs';
};

export type ShownNft = Pick<Nft, 'address' | 'tokenId' | 'chainId'> & Partial<Nft>;

const UNNAMED = /^(?!data:)[^?#]*\/[^/.?#]*(?:[?#]|$)/i;
const VIDEO = /^data:video\/|\.(mp4|m4v|mov|webm|ogv)(?:[?#]|$)/i;

/** URLs of an NFT's media, as far as the user's settings allow requests for them. */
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

/** A URL that can be rendered as an image. Undefined for scripts, local files and anything else. */
export const getNftImage = (image: string | undefined): string | undefined => readMediaUri(image);

function toUrl(uri: string | undefined, gatewayUrl: string | undefined): string | undefined {
  return uri?.startsWith('data:') ? uri : uri && toFetchableUrl(uri, gatewayUrl);
}
