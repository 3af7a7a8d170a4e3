import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { layout } from '../../tokens/layout';

/** Limits the app to a phone's width in a wide window. Mount it once, around everything. */
export function PhoneFrame({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const isWide = useWindowDimensions().width > layout.phoneWidth + 48;
  return (
    <View style={tw('flex-1 items-center', isWide ? 'bg-section' : 'bg-default')}>
      <View style={[tw('w-full flex-1 overflow-hidden bg-default'), isWide && { maxWidth: layout.phoneWidth }]}>
        {children}
      </View>
    </View>
  );
}
