import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { layout } from '../tokens/layout';

/**
 * The width of a full-width element. Before its first layout it is estimated as the screen's width without the
 * margins, which is nearly always right, so that the element can be drawn in the first frame.
 */
export function useSpan(): [span: number, onLayout: (event: LayoutChangeEvent) => void] {
  const [measured, setMeasured] = useState<number>();
  const likely = Math.min(useWindowDimensions().width, layout.phoneWidth) - 2 * layout.gutter;
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => setMeasured(nativeEvent.layout.width), []);
  return [measured ?? likely, onLayout];
}
