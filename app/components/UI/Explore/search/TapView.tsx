import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';

const SLOP = 8;

/** Reports taps, but not scrolling. Its children still receive the touches. */
export function TapView({ onTap, children }: { onTap: () => void; children: ReactNode }) {
  const touch = useRef({ startY: 0, hasMoved: false });
  return (
    <View
      style={{ flex: 1 }}
      onTouchStart={({ nativeEvent }) => {
        touch.current = { startY: nativeEvent.pageY, hasMoved: false };
      }}
      onTouchMove={({ nativeEvent }) => {
        if (Math.abs(nativeEvent.pageY - touch.current.startY) > SLOP) touch.current.hasMoved = true;
      }}
      onTouchEnd={() => {
        if (!touch.current.hasMoved) onTap();
      }}
    >
      {children}
    </View>
  );
}
