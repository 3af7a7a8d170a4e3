import { useCallback, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

export type ComponentSize = { width: number; height: number };

/** Measures the view that is given `onLayout`, at every layout. Before the first there is no size. */
export function useComponentSize(): { size: ComponentSize | undefined; onLayout: (event: LayoutChangeEvent) => void } {
  const [size, setSize] = useState<ComponentSize>();
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    setSize((last) => (last?.width === width && last.height === height ? last : { width, height }));
  }, []);
  return { size, onLayout };
}
