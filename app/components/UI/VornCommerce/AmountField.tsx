/*
 * Renders a token amount field with its label, token badge, value and balance. The caller owns the
 * text, in which the separator is a dot; `withDecimalMark` adapts it for display, and
 * `normalizeTypedAmount` turns what is typed back into that form before `onChange` gets it. Input
 * of any other shape stops there.
 */
import {
  FontWeight,
  faceStyle,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { useId } from 'react';
import { Platform, TextInput, View } from 'react-native';
import { VornTokenIcon } from '~/components/UI/VornProgramme';
import { locale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { useAutoSizingFont } from './autoSizingFont';
import { useMaskHeld } from './useMaskHeld';

export type AmountFieldProps = {
  label: string;
  /** With a dot as decimal separator in every language. */
  text: string;
  onChange(text: string): void;
  symbol: string;
  /** Texts below the amount: its value, and the balance. */
  secondary?: string;
  /**
   * Masked before display, unlike `secondary`, which is shown as it comes.
   */
  balance?: string;
  isDisabled?: boolean;
  testID: string;
};

/**
 * Counts characters, the separator included.
 */
const MOST_DIGITS = 40;

/** An amount field that uses the phone's keyboard. */
export function AmountField({
  label,
  text,
  onChange,
  symbol,
  secondary,
  balance,
  isDisabled,
  testID,
}: AmountFieldProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const maskHeld = useMaskHeld();
  const labelId = useId();
  const { fontSize, onContainerLayout } = useAutoSizingFont({ text });
  const change = (typed: string) => {
    const amount = normalizeTypedAmount(typed);
    // Undefined means rejected, so the caller's text stays as it was; an empty string is valid and
    // clears the amount.
    if (amount !== undefined) onChange(amount);
  };
  // The bottom row is rendered even without value or balance, and its minimum height reserves the
  // room.
  return (
    <View style={[tw('justify-between rounded-2xl bg-section p-4', isDisabled && 'opacity-50'), { minHeight: 124 }]}>
      <Text nativeID={labelId} variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <View style={[tw('flex-row items-center gap-3'), { minHeight: 60 }]}>
        <View onLayout={onContainerLayout} style={tw('flex-1')}>
          <TextInput
            value={withDecimalMark(locale, text)}
            onChangeText={change}
            editable={!isDisabled}
            placeholder="0"
            placeholderTextColor={colors['text-muted']}
            selectionColor={colors['primary-default']}
            inputMode="decimal"
            accessibilityLabel={`${label}, ${symbol}`}
            maxLength={MOST_DIGITS}
            testID={testID}
            style={[
              faceStyle([{ fontSize, lineHeight: 48, color: colors['text-default'], fontWeight: '500' }]),
              { minHeight: 48, padding: 0, fontVariant: ['tabular-nums'] },
              Platform.OS === 'web' && ({ outlineStyle: 'none', width: '100%' } as object),
            ]}
          />
        </View>
        <View
          style={[
            tw('flex-row items-center gap-2 rounded-full bg-default pl-2 pr-4'),
            { minWidth: 104, minHeight: 44 },
          ]}
        >
          <VornTokenIcon symbol={symbol} size="sm" />
          <Text fontWeight={FontWeight.Medium}>{symbol}</Text>
        </View>
      </View>
      <View style={tw('min-h-5 flex-row flex-wrap justify-between gap-x-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {secondary ?? ''}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {balance ? maskHeld(balance) : ''}
        </Text>
      </View>
    </View>
  );
}

/** Accepts a comma as decimal separator too, because the keyboard follows its own language. */
function normalizeTypedAmount(typed: string): string | undefined {
  // Only the first comma becomes a dot, so a second separator fails the test below: `1,2,3` turns
  // into `1.2,3` and is refused.
  const text = typed.trim().replace(',', '.');
  // Digits may be missing on either side of the dot, so half-typed amounts pass. `,5` becomes
  // `0.5` and `007` becomes `7`, while the lookahead keeps the zero in `0.5` and reduces `00` to
  // `0`.
  return /^\d*\.?\d*$/.test(text) ? text.replace(/^\./, '0.').replace(/^0+(?=\d)/, '') : undefined;
}
