import { isSvg } from '@nembra/design-system';
import { downloadText, readDataUri } from '@nembra/nft-controller';
import { useEffect, useState } from 'react';
import { Image, type ImageResizeMode, Platform } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { NftMediaTestIds } from './testIds';

type NftPictureProps = {
  url: string;
  label: string;
  resizeMode: ImageResizeMode;
  onError(): void;
};

const FILL = { position: 'absolute', width: '100%', height: '100%' } as const;

/** A picture from a stranger. Scripts in an SVG are never run: a browser takes it as a picture, a phone as a drawing. */
export function NftPicture({ url, label, resizeMode, onError }: NftPictureProps) {
  const [unreadable, setUnreadable] = useState<string>();
  // On IPFS a drawing often has no name that tells.
  const isDrawing = Platform.OS !== 'web' && (isSvg(url) || unreadable === url);
  if (isDrawing) return <NftDrawing url={url} onError={onError} />;
  return (
    <Image
      source={{ uri: url }}
      style={FILL}
      resizeMode={resizeMode}
      // Makers publish pictures far larger than a phone's memory likes in a grid.
      resizeMethod="resize"
      accessibilityLabel={label}
      onError={() => (Platform.OS === 'web' ? onError() : setUnreadable(url))}
      testID={NftMediaTestIds.PICTURE}
    />
  );
}

function NftDrawing({ url, onError }: Pick<NftPictureProps, 'url' | 'onError'>) {
  const [xml, setXml] = useState<string>();
  useEffect(() => {
    let isCurrent = true;
    const reading = url.startsWith('data:') ? Promise.resolve(readDataUri(url)) : downloadText(url);
    reading
      .catch(() => undefined)
      .then((text) => {
        if (!isCurrent) return;
        if (text?.includes('<svg')) setXml(text);
        else onError();
      });
    return () => {
      isCurrent = false;
    };
  }, [url, onError]);
  return xml ? <SvgXml xml={xml} width="100%" height="100%" onError={onError} /> : null;
}
