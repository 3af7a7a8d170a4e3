import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { useTextScale } from '../../useTextScale';

/** Counts the lines of a text by its height, since a browser does not report them. */
export function useLineCount(lineHeight: number) {
  const [height, setHeight] = useState<number>();
  const scaledLineHeight = lineHeight * useTextScale();
  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height);
  return [height === undefined ? undefined : Math.round(height / scaledLineHeight), onLayout] as const;
}
