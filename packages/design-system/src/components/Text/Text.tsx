import { memo, useMemo } from 'react';
import { Text as NativeText, type TextStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { needsSystemFace } from '../../fonts/needsSystemFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { faceStyle, sizeByVariant, TWCLASSMAP_TEXT_FONTWEIGHT, TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT } from './textStyle';
import { TextColor, type TextProps, TextVariant } from './types';

/** What is large already grows less, or its words would break in the middle. */
const LARGE = 28;
const LARGEST_SCALE_OF_LARGE = 1.5;

const TABULAR: TextStyle = { fontVariant: ['tabular-nums'] };

export const Text = memo(function Text({
  variant = TextVariant.BodyMd,
  color = TextColor.TextDefault,
  fontWeight = TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT[variant],
  fontFamily,
  fontStyle,
  twClassName,
  style,
  maxFontSizeMultiplier = sizeByVariant[variant].fontSize >= LARGE ? LARGEST_SCALE_OF_LARGE : undefined,
  ...props
}: TextProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isSystem = needsSystemFace(props.children);

  const drawn = useMemo(() => {
    const own = { ...sizeByVariant[variant], color: colors[color], fontStyle };
    const weight = tw(`font${TWCLASSMAP_TEXT_FONTWEIGHT[fontWeight]}`);
    return faceStyle([TABULAR, own, weight, tw(twClassName), style], {
      family: fontFamily,
      maxScale: maxFontSizeMultiplier,
      isSystem,
    });
  }, [
    tw,
    colors,
    variant,
    color,
    fontWeight,
    fontFamily,
    fontStyle,
    twClassName,
    style,
    maxFontSizeMultiplier,
    isSystem,
  ]);

  return <NativeText {...props} maxFontSizeMultiplier={maxFontSizeMultiplier} style={drawn} />;
});
