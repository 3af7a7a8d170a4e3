import { FontWeight, Text, TextVariant, useTailwind, useThemeColors } from '@nembra/design-system';
import { useEffect, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { SetCardPinSelectors as ids } from '../testIds';
import { PIN_LENGTH, PIN_UNMASK_DURATION_MS } from './pinRules';

type PinFieldProps = {
  pin: string;
  onChange(pin: string): void;
  label: string;
  hasError?: boolean;
  isDisabled?: boolean;
};

/** Shows a PIN as dots. The last typed digit is readable for a moment. */
export function PinField({ pin, onChange, label, hasError, isDisabled }: PinFieldProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const [readable, setReadable] = useState<number>();
  useEffect(() => {
    if (readable === undefined) return;
    const timer = setTimeout(() => setReadable(undefined), PIN_UNMASK_DURATION_MS);
    return () => clearTimeout(timer);
  }, [readable]);

  const change = (text: string) => {
    const typed = text.replace(/[^0-9]/g, '').slice(0, PIN_LENGTH);
    setReadable(typed.length > pin.length ? typed.length - 1 : undefined);
    onChange(typed);
  };
  return (
    <View style={tw('flex-row gap-3 self-start')} testID={ids.PIN_DOTS}>
      {Array.from({ length: PIN_LENGTH }, (_, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: the cells have a fixed order
          key={index}
          style={[
            tw('h-14 w-14 items-center justify-center rounded-lg bg-muted'),
            hasError && { borderWidth: 1, borderColor: colors['error-default'] },
          ]}
        >
          <Text variant={TextVariant.HeadingLg} fontWeight={FontWeight.Bold} maxFontSizeMultiplier={1}>
            {index < pin.length ? (readable === index ? pin[index] : '•') : ''}
          </Text>
        </View>
      ))}
      <TextInput
        accessibilityLabel={label}
        value={pin}
        onChangeText={change}
        editable={!isDisabled}
        autoFocus
        caretHidden
        secureTextEntry
        inputMode="numeric"
        autoComplete="off"
        importantForAutofill="no"
        style={[StyleSheet.absoluteFill, { opacity: 0.01, color: 'transparent' }]}
        testID="card-pin-input"
      />
    </View>
  );
}
