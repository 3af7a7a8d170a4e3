import { Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type Props = {
  /** The part that opens the market when pressed. */
  head: ReactNode;
  /** The price buttons. */
  children: ReactNode;
  footer?: string;
  /** The accessibility label of the head. */
  label: string;
  isCarousel?: boolean;
  isDisabled?: boolean;
  onPress: () => void;
  testID?: string;
};

/** The frame of all market cards. The price buttons are next to the part that opens the market, not inside it. */
export function CardFrame({ head, children, footer, label, isCarousel, isDisabled, onPress, testID }: Props) {
  const tw = useTailwind();
  return (
    <View
      testID={testID}
      style={tw('gap-3 rounded-2xl border border-muted bg-default p-4', isCarousel ? 'h-full' : 'mb-3')}
    >
      <Touchable
        isDisabled={isDisabled}
        accessibilityLabel={label}
        onPress={onPress}
        style={tw('min-h-11 gap-3', isCarousel && 'flex-1')}
        pressedStyle={{ opacity: 0.7 }}
        testID={testID && `${testID}-open`}
      >
        {head}
      </Touchable>
      {children}
      {footer ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
          {footer}
        </Text>
      ) : null}
    </View>
  );
}
