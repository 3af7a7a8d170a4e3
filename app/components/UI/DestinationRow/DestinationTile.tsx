/*
 * Draws a destination as an icon tile with a label of at most two lines. Visibility, value and
 * press handler all come from useDestination. The value itself isn't drawn: it becomes a dot on
 * the icon, and its text goes into the accessibility label.
 */
import { FontWeight, Icon, IconSize, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { type Destination, useDestination } from './useDestination';

/** One of the main destinations, shown as tiles above the others. A dot means that something needs attention there. */
export function DestinationTile(destination: Destination) {
  const tw = useTailwind();
  // useDestination turns a falsy value into undefined, so a count of 0 gives no dot and adds
  // nothing to the label.
  const { isShown, value, press } = useDestination(destination);
  // Stays below both hooks, so their order is the same whether or not the destination is shown.
  if (!isShown) return null;
  const label = strings(destination.label);
  return (
    <Touchable
      onPress={press}
      accessibilityLabel={value ? `${label}, ${value}` : label}
      style={tw('flex-1 items-center gap-2 rounded-xl')}
      pressedStyle={tw('opacity-50')}
      testID={destination.testID}
    >
      <View style={tw('h-14 w-full items-center justify-center rounded-xl bg-section')}>
        <Icon name={destination.iconName} size={IconSize.Lg} />
        {value ? <View style={tw('absolute right-6 top-3 h-2 w-2 rounded-full bg-primary-default')} /> : null}
      </View>
      <View style={tw('-mx-1.5 self-stretch')}>
        <Text
          variant={TextVariant.BodyXs}
          fontWeight={FontWeight.Medium}
          numberOfLines={2}
          twClassName="text-center"
          // Four tiles share the width.
          maxFontSizeMultiplier={1}
        >
          {label}
        </Text>
      </View>
    </Touchable>
  );
}
