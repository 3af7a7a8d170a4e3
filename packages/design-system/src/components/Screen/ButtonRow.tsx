import { Children, cloneElement, isValidElement, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useIsTextEnlarged } from '../../useTextScale';

/** Buttons side by side with equal widths. With enlarged text they are stacked, since their words would break. */
export function ButtonRow({ children }: { children: ReactNode }) {
  const tw = useTailwind();
  const isStacked = useIsTextEnlarged();
  return (
    <View style={tw('gap-3', !isStacked && 'flex-row items-stretch')}>
      {Children.map(children, (child) =>
        isValidElement<{ style?: StyleProp<ViewStyle> }>(child) ? (
          <View style={tw(!isStacked && 'flex-1')}>
            {/* Makes the button as high as its neighbour, whose label may take two lines. */}
            {cloneElement(child, { style: [child.props.style, { flexGrow: 1 }] })}
          </View>
        ) : null,
      )}
    </View>
  );
}
