import { ForeignSvg, isSvg } from '@nembra/design-system';
import { downloadText } from '@nembra/nft-controller';
import { readDataUri } from '@nembra/primitives';
import { useState } from 'react';
import { Image, type ImageResizeMode, Platform } from 'react-native';
import { NftMediaTestIds } from './testIds';

type NftPictureProps = {
  url: string;
  label: string;
  resizeMode: ImageResizeMode;
  onError(): void;
};

const FILL = { position: 'absolute', width: '100%', height: '100%' } as const;

/**
 * An image from an untrusted source. Scripts in an SVG never run, because it is rendered as an image or as native
 * shapes.
 */
export function NftPicture({ url, label, resizeMode, onError }: NftPictureProps) {
  const [unreadable, setUnreadable] = useState<string>();
  // On IPFS an SVG often has no file extension.
  const isDrawing = Platform.OS !== 'web' && (isSvg(url) || unreadable === url);
  if (isDrawing) return <ForeignSvg uri={url} read={readDrawing} width="100%" height="100%" onError={onError} />;
  return (
    <Image
      source={{ uri: url }}
      style={FILL}
      resizeMode={resizeMode}
      // NFT images are often very large. Resizing saves memory in the grid.
      resizeMethod="resize"
      accessibilityLabel={label}
      onError={() => (Platform.OS === 'web' ? onError() : setUnreadable(url))}
      testID={NftMediaTestIds.PICTURE}
    />
  );
}

const readDrawing = async (url: string): Promise<string | undefined> =>
  url.startsWith('data:') ? readDataUri(url) : downloadText(url);
