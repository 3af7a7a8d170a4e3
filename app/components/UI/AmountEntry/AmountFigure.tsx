import { FontWeight, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { locale } from '~/locales/i18n';
import { getDecimalMark, groupDigits, isCurrencySignLast } from '~/util/amounts';
import { AnimatedCursor } from './AnimatedCursor';
import { getFontSizeForInputLength } from './getFontSizeForInputLength';
import { AmountEntrySelectorsIDs } from './testIds';
import { useKeyHeights } from './useKeyHeights';

const UNIT_SHARE = 0.55;
const SMALLEST_UNIT_SIZE = 13;

type AmountFigureProps = {
  /** With a dot as decimal separator. When empty, a muted zero is shown. */
  text: string;
  /** A currency sign as large as the digits. It is placed before or after them, depending on the language. */
  prefix?: string;
  /** Smaller text after the digits, such as a token's symbol. */
  unit?: string;
  hasError?: boolean;
  /** False while the keypad is hidden or types into another field. */
  hasCaret?: boolean;
  /** Fraction of the screen's width that the amount may take, when something is beside it. */
  widthShare?: number;
  testID?: string;
};

/** The amount exactly as typed, including trailing zeros and a trailing decimal separator. */
export function AmountFigure({
  text,
  prefix: sign = '',
  unit: symbol = '',
  hasError,
  hasCaret = true,
  widthShare = 1,
  testID = AmountEntrySelectorsIDs.AMOUNT,
}: AmountFigureProps) {
  const tw = useTailwind();
  const { figure: lineHeight, largestFigure } = useKeyHeights();
  const [prefix, unit] = sign && isCurrencySignLast() ? ['', sign.trim()] : [sign, symbol];
  const [whole, fraction] = text.split('.');
  const digits = groupDigits(locale, whole || '0') + (fraction === undefined ? '' : getDecimalMark(locale) + fraction);
  const shown = prefix + digits;
  const contentLength = (shown.length + Math.min(unit.length, 8)) / widthShare;
  const fontSize = Math.min(largestFigure, getFontSizeForInputLength(contentLength));
  const color = text ? TextColor.TextDefault : TextColor.TextMuted;
  const figure = { fontWeight: FontWeight.Medium, maxFontSizeMultiplier: 1 };

  return (
    <View
      accessible
      accessibilityLabel={`${shown} ${unit}`.trim()}
      aria-live="polite"
      testID={testID}
      style={tw('flex-row items-baseline')}
    >
      <Text
        {...figure}
        color={hasError ? TextColor.ErrorDefault : color}
        style={{ fontSize, lineHeight, letterSpacing: -0.03 * fontSize, flexShrink: 0, maxWidth: '90%' }}
      >
        {shown}
      </Text>
      <View style={tw('self-center')}>{hasCaret ? <AnimatedCursor /> : <View style={tw('w-2')} />}</View>
      <Text
        {...figure}
        color={TextColor.TextAlternative}
        numberOfLines={1}
        style={{ fontSize: Math.max(SMALLEST_UNIT_SIZE, fontSize * UNIT_SHARE), lineHeight: 40, flexShrink: 1 }}
      >
        {unit}
      </Text>
    </View>
  );
}
