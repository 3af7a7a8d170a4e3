import { FontWeight, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { isValidPrice } from '@nembra/predict-controller';
import { memo } from 'react';
import { View } from 'react-native';
import { useSeenColor } from './useSeenColor';

/** "yes" and "no" weigh the same; a side of a game has the colour of its team. */
export type PriceButtonVariant = 'yes' | 'no' | 'neutral';

export const PRICE_BUTTON_LOOKS = {
  yes: { background: 'bg-success-muted', color: TextColor.SuccessDefault },
  no: { background: 'bg-error-muted', color: TextColor.ErrorDefault },
  neutral: { background: 'bg-muted', color: TextColor.TextDefault },
} as const;

export type PriceButtonProps = {
  label: string;
  /** Dollars a share. Without one nothing can be bought. */
  price: number | undefined;
  variant: PriceButtonVariant;
  teamColor?: string;
  isSmall?: boolean;
  isLarge?: boolean;
  /** For where the price stands beside the button. */
  hidesPrice?: boolean;
  /** For a label that does not say by itself what is bought. */
  accessibilityLabel?: string;
  /** Without it the price is only shown. */
  onPress?: () => void;
  testID?: string;
};

/** Whole cents, as every button shows them. */
export const toCents = (price: number | undefined) => (isValidPrice(price) ? `${Math.round(price * 100)}¢` : undefined);

/** What betting on an outcome costs. */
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
    'flex-row items-center justify-center gap-2 overflow-hidden rounded-xl px-2',
    isSmall ? 'min-h-11' : isLarge ? 'min-h-14' : 'min-h-12',
    // What cannot be pressed does not look like a button.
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
        numberOfLines={1}
        style={tw('shrink')}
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
