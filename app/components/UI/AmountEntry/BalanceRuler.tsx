import { ProgressRuler, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';

type BalanceRulerProps = {
  label: string;
  /** What stands at the other end of the line. */
  children: ReactNode;
  units: bigint;
  /** Absent while it is not known. */
  balance: bigint | undefined;
  testID: string;
};

/** How much of a balance the amount takes. */
export function BalanceRuler({ label, children, units, balance, testID }: BalanceRulerProps) {
  const tw = useTailwind();
  const isTooMuch = balance !== undefined && units > balance;
  return (
    <View style={tw('gap-2 pb-2')}>
      <View style={tw('flex-row justify-between gap-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {label}
        </Text>
        <Text variant={TextVariant.BodySm} testID={testID} twClassName="shrink text-right">
          {children}
        </Text>
      </View>
      <ProgressRuler
        progress={isTooMuch ? 1 : balance ? Number(units) / Number(balance) : 0}
        ticksPerField={16}
        tone={isTooMuch ? 'error' : 'primary'}
        isDecoration
      />
    </View>
  );
}
