import { readDataUri } from '@nembra/primitives';
import { useEffect, useEffectEvent, useState } from 'react';
import { type SvgProps, SvgXml } from 'react-native-svg';
import { isSafeDrawing } from './isSafeDrawing';

const LONGEST = 1_000_000;

export type ForeignSvgProps = Pick<SvgProps, 'width' | 'height' | 'testID'> & {
  uri: string;
  /** Returns the SVG source, or undefined when it cannot be used. */
  read?: (uri: string) => Promise<string | undefined>;
  onLoad?: () => void;
  onError?: () => void;
};

/** Draws an SVG from the network on a phone, unless `isSafeDrawing` refuses it. */
export function ForeignSvg({ uri, read = readDrawing, onLoad, onError, ...size }: ForeignSvgProps) {
  const [drawn, setDrawn] = useState<{ uri: string; markup: string }>();
  const succeed = useEffectEvent(() => onLoad?.());
  const fail = useEffectEvent(() => onError?.());
  useEffect(() => {
    let isCurrent = true;
    read(uri)
      .catch(() => undefined)
      .then((text) => {
        if (!isCurrent) return;
        if (text?.includes('<svg') && isSafeDrawing(text)) {
          setDrawn({ uri, markup: text });
          succeed();
        } else fail();
      });
    return () => {
      isCurrent = false;
    };
  }, [uri, read]);
  return drawn?.uri === uri ? <SvgXml xml={drawn.markup} {...size} onError={onError} /> : null;
}

async function readDrawing(uri: string): Promise<string | undefined> {
  if (uri.startsWith('data:')) return readDataUri(uri);
  // On a phone, requests would carry the cookies of sites that the user has visited in the browser.
  const response = await fetch(uri, { credentials: 'omit' });
  const text = response.ok ? await response.text() : '';
  return text.length <= LONGEST ? text : undefined;
}
