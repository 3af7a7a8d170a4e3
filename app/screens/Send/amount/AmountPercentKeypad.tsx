import { FontWeight, Icon, IconSize, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { getDecimalMark } from '~/util/amounts';
import { SendAmountSelectorsIDs as ids } from '../testIds';
import { EVERYTHING } from './readEntry';

const PERCENTS = [25, 50, 75, EVERYTHING];
const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['.', '0', 'delete'],
];

export type AmountPercentKeypadProps = {
  /** Off for what cannot be divided. */
  hasPoint: boolean;
  onKey(key: string): void;
  onClear(): void;
  /** Absent while the balance is not known. */
  onPercent?(percent: number): void;
  /** The buttons below the keys. */
  children: ReactNode;
};

/** Shares of the balance, and the digits. */
export function AmountPercentKeypad({ hasPoint, onKey, onClear, onPercent, children }: AmountPercentKeypadProps) {
  const tw = useTailwind();

  const drawKey = (key: string) => {
    if (key === '.' && !hasPoint) return <View key={key} style={tw('flex-1')} />;
    const isDelete = key === 'delete';
    return (
      <Touchable
        key={key}
        testID={ids.key(key)}
        accessibilityLabel={{ delete: strings('send.delete_digit'), '.': strings('send.decimal_mark') }[key]}
        onPress={() => onKey(key)}
        onLongPress={isDelete ? onClear : undefined}
        style={tw('h-14 flex-1 items-center justify-center rounded-xl')}
        pressedStyle={tw('bg-muted')}
      >
        {isDelete ? (
          <Icon name="Backspace" size={IconSize.Lg} />
        ) : (
          <Text variant={TextVariant.HeadingLg} fontWeight={FontWeight.Medium} maxFontSizeMultiplier={1.3}>
            {key === '.' ? getDecimalMark(locale) : key}
          </Text>
        )}
      </Touchable>
    );
  };

  return (
    <View style={[tw('gap-3 rounded-t-xl bg-default'), { paddingBottom: Platform.OS === 'ios' ? 20 : 12 }]}>
      <View style={tw('flex-row gap-1')}>
        {PERCENTS.map((percent) => (
          <Touchable
            key={percent}
            testID={ids.percent(percent)}
            isDisabled={!onPercent}
            onPress={() => onPercent?.(percent)}
            style={tw('h-12 flex-1 items-center justify-center rounded-xl bg-muted', !onPercent && 'opacity-50')}
            pressedStyle={tw('bg-muted-pressed')}
          >
            <Text fontWeight={FontWeight.Medium} maxFontSizeMultiplier={1.5}>
              {percent === EVERYTHING ? strings('send.max') : strings('send.percent', { percent })}
            </Text>
          </Touchable>
        ))}
      </View>
      <View>
        {ROWS.map((keys) => (
          <View key={keys.join('')} style={tw('flex-row')}>
            {keys.map(drawKey)}
          </View>
        ))}
      </View>
      {children}
    </View>
  );
}
