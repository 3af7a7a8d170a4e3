import { FontWeight, Icon, IconSize, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { getDecimalMark } from '~/util/amounts';
import { type KeypadKey, Keys, pressKey } from './pressKey';
import { AmountEntrySelectorsIDs } from './testIds';
import { useKeyHeights } from './useKeyHeights';

const ROWS: KeypadKey[][] = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  [Keys.Period, '0', Keys.Back],
];

export type KeypadChange = { value: string; pressedKey: KeypadKey };

export type KeypadProps = {
  /** The typed text, with a dot as decimal separator in every language. */
  value: string;
  /** With 0 there is no key for the decimal separator. */
  decimals: number;
  /** Receives the next text. The parent may ignore it, for example when it exceeds a limit. */
  onChange(change: KeypadChange): void;
};

/** A numeric keypad. A long press on the delete key clears the amount. */
export function Keypad({ value, decimals, onChange }: KeypadProps) {
  const tw = useTailwind();
  const { key: height } = useKeyHeights();

  const drawKey = (key: KeypadKey) => {
    if (key === Keys.Period && decimals === 0) return <View key={key} style={tw('flex-1')} />;
    const isBack = key === Keys.Back;
    return (
      <Touchable
        key={key}
        testID={AmountEntrySelectorsIDs.key(key)}
        accessibilityLabel={getKeyLabel(key)}
        onPress={() => onChange({ value: pressKey(value, key, decimals), pressedKey: key })}
        onLongPress={isBack ? () => onChange({ value: '', pressedKey: key }) : undefined}
        style={[tw('flex-1 items-center justify-center rounded-xl'), { height }]}
        pressedStyle={tw('bg-muted')}
      >
        {isBack ? (
          <Icon name="Backspace" size={IconSize.Lg} />
        ) : (
          <Text variant={TextVariant.HeadingLg} fontWeight={FontWeight.Medium} maxFontSizeMultiplier={1.3}>
            {key === Keys.Period ? getDecimalMark(locale) : key}
          </Text>
        )}
      </Touchable>
    );
  };

  return (
    <View>
      {ROWS.map((keys) => (
        <View key={keys.join('')} style={tw('flex-row')}>
          {keys.map(drawKey)}
        </View>
      ))}
    </View>
  );
}

function getKeyLabel(key: KeypadKey): string | undefined {
  if (key === Keys.Back) return strings('amount_entry.delete_digit');
  return key === Keys.Period ? strings('amount_entry.decimal_mark') : undefined;
}
