import { View, type ViewStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { useThemeColors } from '../../theme/useThemeColors';
import { layout } from '../../tokens/layout';
import { type BoxProps, SPACING_PROPS } from './types';

/** A view whose layout is set by props. */
export function Box({
  flexDirection,
  flexWrap,
  alignItems,
  justifyContent,
  backgroundColor,
  borderColor,
  twClassName,
  style,
  ...props
}: BoxProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const own: Record<string, unknown> = {};
  if (flexDirection) own.flexDirection = flexDirection;
  if (flexWrap) own.flexWrap = flexWrap;
  if (alignItems) own.alignItems = alignItems;
  if (justifyContent) own.justifyContent = justifyContent;
  if (backgroundColor) own.backgroundColor = colors[backgroundColor];
  if (borderColor) Object.assign(own, { borderColor: colors[borderColor], borderWidth: 1 });

  const rest: Record<string, unknown> = { ...props };
  for (const prop of SPACING_PROPS) {
    const steps = props[prop];
    if (steps !== undefined) own[prop] = steps * layout.step;
    delete rest[prop];
  }
  return <View {...rest} style={[own as ViewStyle, tw(twClassName), style]} />;
}
