import {
  FontWeight,
  faceStyle,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { type ReactNode, useState } from 'react';
import { Platform, TextInput, View } from 'react-native';
import { locale } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { finalizeNumericTextInput, normalizeNumericTextInput } from './numericInput';

/** A number field. The text is cleaned up when the field loses focus. */
export function ProField({
  label,
  accessibilityLabel = label,
  value,
  decimals,
  onChange,
  endAccessory,
  testID,
}: {
  label: string;
  accessibilityLabel?: string;
  value: string;
  decimals: number;
  onChange: (value: string) => void;
  endAccessory?: ReactNode;
  testID: string;
}) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [typed, setTyped] = useState<string>();
  const text = typed ?? value;
  const change = (next: string) => {
    const result = normalizeNumericTextInput(next, text, decimals);
    if (!result.ok) return;
    setTyped(result.value);
    onChange(finalizeNumericTextInput(result.value));
  };
  return (
    <View style={tw('min-h-14 flex-row items-center gap-2 rounded-xl bg-section px-3 py-1')}>
      <View style={tw('min-w-0 flex-1')}>
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} numberOfLines={2}>
          {label}
        </Text>
        <TextInput
          value={withDecimalMark(locale, text)}
          onChangeText={change}
          onFocus={() => setTyped(value)}
          onBlur={() => setTyped(undefined)}
          inputMode="decimal"
          placeholder="0"
          placeholderTextColor={colors['text-muted']}
          selectionColor={colors['primary-default']}
          accessibilityLabel={accessibilityLabel}
          maxLength={20}
          testID={testID}
          style={[
            faceStyle([{ fontSize: 16, lineHeight: 24, color: colors['text-default'], fontWeight: '500' }]),
            { minHeight: 28, padding: 0, fontVariant: ['tabular-nums'] },
            Platform.OS === 'web' && ({ outlineStyle: 'none', width: '100%' } as object),
          ]}
        />
      </View>
      {typeof endAccessory === 'string' ? (
        <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} color={TextColor.TextAlternative}>
          {endAccessory}
        </Text>
      ) : (
        endAccessory
      )}
    </View>
  );
}
