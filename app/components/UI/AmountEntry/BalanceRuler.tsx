import { ProgressRuler, Text, TextColor, TextVariant, useIsWindowShort, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

type BalanceRulerProps = {
  label: string;
  /** Text at the other end of the line, followed by its worth. */
  value: string;
  worth?: string;
  units: bigint;
  /** Undefined while unknown. */
  balance: bigint | undefined;
  testID: string;
};

/** Shows how much of a balance the amount takes. */
export function BalanceRuler({ label, value, worth, units, balance, testID }: BalanceRulerProps) {
  const tw = useTailwind();
  const isWindowShort = useIsWindowShort();
  const isTooMuch = balance !== undefined && units > balance;
  return (
    <View style={tw('gap-2 pb-2')}>
      <View style={tw('flex-row justify-between gap-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {label}
        </Text>
        <Text variant={TextVariant.BodySm} testID={testID} twClassName="shrink text-right">
          {value}
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {worth ? ` ${worth}` : ''}
          </Text>
        </Text>
      </View>
      {/* Hidden on short phones, to leave space for the controls. */}
      {isWindowShort ? null : (
        <ProgressRuler
          progress={isTooMuch ? 1 : balance ? Number(units) / Number(balance) : 0}
          ticksPerField={16}
          tone={isTooMuch ? 'error' : 'primary'}
          isDecoration
        />
      )}
    </View>
  );
}
