import { FontWeight, Text, TextColor, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { locale } from '~/locales/i18n';
import { getDecimalMark, groupDigits } from '~/util/amounts';
import { SendAmountSelectorsIDs } from '../testIds';
import { AnimatedCursor } from './AnimatedCursor';
import { getFontSizeForInputLength } from './getFontSizeForInputLength';

const LINE_HEIGHT = 75;
const UNIT_SHARE = 0.55;
const SMALLEST_UNIT_SIZE = 13;

type AmountFigureProps = { text: string; unit: string; hasError: boolean };

/** The amount as it is typed, trailing zeros and a bare decimal mark included. */
export function AmountFigure({ text, unit, hasError }: AmountFigureProps) {
  const tw = useTailwind();
  const [whole, fraction] = text.split('.');
  const shown = groupDigits(locale, whole || '0') + (fraction === undefined ? '' : getDecimalMark(locale) + fraction);
  const contentLength = shown.length + Math.min(unit.length, 8);
  const fontSize = getFontSizeForInputLength(contentLength);
  const color = text ? TextColor.TextDefault : TextColor.TextMuted;
  const figure = { fontWeight: FontWeight.Medium, maxFontSizeMultiplier: 1 };

  return (
    <View
      accessible
      accessibilityLabel={`${shown} ${unit}`}
      aria-live="polite"
      testID={SendAmountSelectorsIDs.AMOUNT}
      style={tw('flex-row items-baseline')}
    >
      <Text
        {...figure}
        color={hasError ? TextColor.ErrorDefault : color}
        style={{ fontSize, lineHeight: LINE_HEIGHT, letterSpacing: -0.03 * fontSize, flexShrink: 0, maxWidth: '90%' }}
      >
        {shown}
      </Text>
      <View style={tw('self-center')}>
        <AnimatedCursor />
      </View>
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
