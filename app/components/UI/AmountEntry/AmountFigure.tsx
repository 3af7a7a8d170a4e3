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
  /** With a point for its decimal mark. While it is empty, a quiet zero stands in its place. */
  text: string;
  /** A currency's sign: before the digits and as large as they are, or after them where the language has it there. */
  prefix?: string;
  /** After the digits and smaller, such as a token's symbol. */
  unit?: string;
  hasError?: boolean;
  /** Off while the keypad is away or types into another figure. */
  hasCaret?: boolean;
  /** The part of the screen's width that the figure may take, where something stands beside it. */
  widthShare?: number;
  testID?: string;
};

/** The amount as it is typed, trailing zeros and a bare decimal mark included. */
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
