import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';

/** Buttons side by side that share the width. */
export function ButtonRow({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-stretch gap-3')}>
      {Children.map(children, (child) => (child ? <View style={tw('flex-1')}>{child}</View> : null))}
    </View>
  );
}
