import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { isValidPrice } from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { useSeenColor } from './useSeenColor';

/** "yes" and "no" have equal weight; the teams of a game have their own colours. */
export type PriceButtonVariant = 'yes' | 'no' | 'neutral';

export const PRICE_BUTTON_LOOKS = {
  yes: { background: 'bg-success-muted', color: TextColor.SuccessDefault },
  no: { background: 'bg-error-muted', color: TextColor.ErrorDefault },
  neutral: { background: 'bg-muted', color: TextColor.TextDefault },
} as const;

export type PriceButtonProps = {
  label: string;
  /** Dollars per share. If undefined, nothing can be bought. */
  price: number | undefined;
  variant: PriceButtonVariant;
  teamColor?: string;
  isSmall?: boolean;
  isLarge?: boolean;
  /** For places that show the price next to the button. */
  hidesPrice?: boolean;
  /** For labels that do not say what is bought. */
  accessibilityLabel?: string;
  /** Without it, the price is only displayed. */
  onPress?: () => void;
  testID?: string;
};

/** Whole cents, as on all buttons. */
export const toCents = (price: number | undefined) => (isValidPrice(price) ? `${Math.round(price * 100)}¢` : undefined);

/** Shows the price of an outcome, and buys it when pressed. */
export const PriceButton = memo(function PriceButton({
  label,
  price,
  variant,
  teamColor,
  isSmall,
  isLarge,
  hidesPrice,
  accessibilityLabel,
  onPress,
  testID,
}: PriceButtonProps) {
  const tw = useTailwind();
  const cents = toCents(price);
  const markColor = useSeenColor(teamColor);
  const { background, color } = PRICE_BUTTON_LOOKS[variant];
  const isOff = cents === undefined;
  const style = tw(
    'grow flex-row items-center justify-center gap-2 overflow-hidden rounded-xl px-2',
    isSmall ? 'min-h-11' : isLarge ? 'min-h-14' : 'min-h-12',
    // A price that cannot be pressed must not look like a button.
    onPress && background,
  );
  const text = [label, !hidesPrice && cents].filter(Boolean).join(' ');
  const spoken = accessibilityLabel && [accessibilityLabel, cents].filter(Boolean).join(', ');
  const content = (
    <>
      {markColor ? <View style={[tw('h-4 w-0.5 rounded-full'), { backgroundColor: markColor }]} /> : null}
      <Text
        variant={isSmall ? TextVariant.BodySm : TextVariant.BodyMd}
        fontWeight={FontWeight.Medium}
        color={isOff ? TextColor.TextMuted : color}
        // On one line, a long or enlarged label would push out the price.
        numberOfLines={2}
        style={tw('shrink text-center')}
      >
        {text}
      </Text>
    </>
  );
  if (!onPress) {
    return (
      <View style={style} testID={testID}>
        {content}
      </View>
    );
  }
  return (
    <Touchable
      isDisabled={isOff}
      accessibilityLabel={spoken}
      onPress={onPress}
      style={style}
      pressedStyle={{ opacity: 0.7 }}
      testID={testID}
    >
      {content}
    </Touchable>
  );
});
