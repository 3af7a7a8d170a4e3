import { useCallback, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

export type ComponentSize = { width: number; height: number };

/** Measures the view that has this `onLayout`. `size` is undefined before the first layout. */
export function useComponentSize(): { size: ComponentSize | undefined; onLayout: (event: LayoutChangeEvent) => void } {
  const [size, setSize] = useState<ComponentSize>();
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    setSize((last) => (last?.width === width && last.height === height ? last : { width, height }));
  }, []);
  return { size, onLayout };
}
