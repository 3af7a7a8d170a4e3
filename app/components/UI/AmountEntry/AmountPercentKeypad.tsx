import { useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { Keypad, type KeypadProps } from './Keypad';
import { type QuickAmount, QuickAmounts } from './QuickAmounts';
import { useKeyHeights } from './useKeyHeights';

export type AmountPercentKeypadProps = KeypadProps & {
  quickAmounts?: readonly QuickAmount[];
  /** The buttons below the keys. */
  children?: ReactNode;
};

/** The panel at the foot of a screen that asks for an amount: quick amounts, and the digits. */
export function AmountPercentKeypad({ quickAmounts, children, ...keypad }: AmountPercentKeypadProps) {
  const tw = useTailwind();
  const { isShort } = useKeyHeights();
  return (
    <View style={[tw('gap-3 rounded-t-xl bg-default'), { paddingBottom: Platform.OS === 'ios' ? 20 : 12 }]}>
      {quickAmounts ? <QuickAmounts amounts={quickAmounts} /> : null}
      <Keypad {...keypad} />
      {children ? <View style={tw('gap-3', !isShort && 'pt-3')}>{children}</View> : null}
    </View>
  );
}
