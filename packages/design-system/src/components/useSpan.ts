import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { layout } from '../tokens/layout';

/**
 * The width that a full-width element has. Before its first layout it is taken to lie between the gutters, which is
 * right in nearly every place, so that it stands from the first frame on.
 */
export function useSpan(): [span: number, onLayout: (event: LayoutChangeEvent) => void] {
  const [measured, setMeasured] = useState<number>();
  const likely = Math.min(useWindowDimensions().width, layout.phoneWidth) - 2 * layout.gutter;
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => setMeasured(nativeEvent.layout.width), []);
  return [measured ?? likely, onLayout];
}
