import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';

/** Buttons side by side with equal widths, or stacked where a label is too long for its share. */
export function ButtonRow({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const buttons = Children.toArray(children).filter((child) => isValidElement<{ style?: StyleProp<ViewStyle> }>(child));
  // Rounded down, or three thirds might be wider than the row.
  const share = `${Math.floor(10_000 / buttons.length) / 100}%` as const;
  return (
    <View style={tw('-mx-1.5 flex-row flex-wrap items-stretch gap-y-3')}>
      {buttons.map((button) => (
        // A longer label widens its button, and the next one no longer fits beside it.
        <View key={button.key} style={[tw('shrink grow px-1.5'), { minWidth: share }]}>
          {/* Makes the button as high as its neighbour. */}
          {cloneElement(button, { style: [button.props.style, { flexGrow: 1 }] })}
        </View>
      ))}
    </View>
  );
}
