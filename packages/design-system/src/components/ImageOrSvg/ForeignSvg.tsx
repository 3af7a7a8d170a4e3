import { readDataUri } from '@nembra/primitives';
import { useEffect, useEffectEvent, useState } from 'react';
import { type SvgProps, SvgXml } from 'react-native-svg';
import { isSafeDrawing } from './isSafeDrawing';

const LONGEST = 1_000_000;

export type ForeignSvgProps = Pick<SvgProps, 'width' | 'height' | 'testID'> & {
  uri: string;
  /** Gives the drawing's text, or nothing when it is of no use. */
  read?: (uri: string) => Promise<string | undefined>;
  onLoad?: () => void;
  onError?: () => void;
};

/** A drawing from somewhere else, on a phone. What would harm it is not drawn. */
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
  // On a phone the cookies are those of the pages that were visited.
  const response = await fetch(uri, { credentials: 'omit' });
  const text = response.ok ? await response.text() : '';
  return text.length <= LONGEST ? text : undefined;
}
