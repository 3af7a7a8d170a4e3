import { useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { Platform, View } from 'react-native';
import { Keypad, type KeypadProps } from './Keypad';
import { type QuickAmount, QuickAmounts } from './QuickAmounts';
import { useKeyHeights } from './useKeyHeights';

export type AmountPercentKeypadProps = KeypadProps & {
  quickAmounts?: readonly QuickAmount[];
  /** Buttons below the keys. */
  children?: ReactNode;
};

/** Panel at the bottom of an amount screen: quick amounts, and the keypad. */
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
