/*
 * Turns a variant, a colour and a weight into one native text style. Sizes, weight class, extra
 * classes and the caller's style are merged in that order by `faceStyle`, which then picks the
 * font face. Large variants also get a limit on text scaling, which goes both to the native text
 * and into the style.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { Text as NativeText, type TextStyle } from 'react-native';
import { useTailwind } from '../../classes/useTailwind';
import { needsSystemFace } from '../../fonts/needsSystemFace';
import { useThemeColors } from '../../theme/useThemeColors';
import { getFigureScale } from './getFigureScale';
import { faceStyle, sizeByVariant, TWCLASSMAP_TEXT_FONTWEIGHT, TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT } from './textStyle';
import { TextColor, type TextProps, TextVariant } from './types';

/** Large text is scaled less, or its words would break in the middle. */
const LARGE = 28;
const LARGEST_SCALE_OF_LARGE = 1.5;
const LETTERS_LINE = 330;

/**
 * For 15 letters at size 28, 330 / (15 * 0.62) is about 35.5, and 35.5 / 28 allows a scale of
 * about 1.27. Short words stop at 1.5, and very long ones never go below 1.
 */
function getLargestScale(children: ReactNode, fontSize: number): number | undefined {
  if (fontSize < LARGE) return undefined;
  // The words of nested elements cannot be measured here, so they get the general limit.
  if (typeof children !== 'string') return LARGEST_SCALE_OF_LARGE;
  // A line may break at a hyphen or a soft hyphen, so the parts around it count as separate words.
  const parts = children.replace(/[-\u00ad]/g, ' ');
  return Math.min(LARGEST_SCALE_OF_LARGE, getFigureScale(parts, { width: LETTERS_LINE, fontSize }));
}

const TABULAR: TextStyle = { fontVariant: ['tabular-nums'] };

export const Text = memo(function Text({
  variant = TextVariant.BodyMd,
  color = TextColor.TextDefault,
  fontWeight = TWCLASSMAP_TEXT_VARIANT_FONTWEIGHT[variant],
  fontFamily,
  fontStyle,
  twClassName,
  style,
  maxFontSizeMultiplier: givenScale,
  ...props
}: TextProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isSystem = needsSystemFace(props.children);
  const maxFontSizeMultiplier = givenScale ?? getLargestScale(props.children, sizeByVariant[variant].fontSize);

  // A `style` object created anew on each render defeats this memo, as it is compared by identity.
  const drawn = useMemo(() => {
    const own = { ...sizeByVariant[variant], color: colors[color], fontStyle };
    const weight = tw(`font${TWCLASSMAP_TEXT_FONTWEIGHT[fontWeight]}`);
    // Later entries win: `style` beats the classes, and those beat the weight and the variant.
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
