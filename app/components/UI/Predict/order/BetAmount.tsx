import { Touchable, useTailwind } from '@nembra/design-system';
import { formatPrice } from '@nembra/predict-controller';
import { type Ref, useImperativeHandle } from 'react';
import { View } from 'react-native';
import { AmountFigure, Keypad, QuickAmounts } from '~/components/UI/AmountEntry';
import { strings } from '~/locales/i18n';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { PredictBuyPreviewSelectorsIDs as ids, PREDICT_AMOUNT_DISPLAY_TEST_IDS } from './testIds';

const QUICK_AMOUNTS = [20, 50, 100, 250];
const CENTS = 2;
/** An upper limit, beyond which the number would not fit. */
const MOST = 9_999_999;

type DisplayProps = { amount: string; onPress: () => void; isActive: boolean; hasError: boolean };

/** The stake in dollars. Pressing it opens the keypad. */
export function BetAmountDisplay({ amount, onPress, isActive, hasError }: DisplayProps) {
  return (
    <Touchable
      accessibilityLabel={strings('predict.order.edit_amount', { amount: amount || '0' })}
      onPress={onPress}
      testID={ids.AMOUNT}
    >
      <View testID={isActive ? PREDICT_AMOUNT_DISPLAY_TEST_IDS.CURSOR : undefined}>
        <AmountFigure text={amount} prefix="$" hasCaret={isActive} hasError={hasError} />
      </View>
    </Touchable>
  );
}

export type BetKeypadRef = { handleAmountPress(): void };
type KeypadProps = {
  ref?: Ref<BetKeypadRef>;
  isKeypadOpen: boolean;
  currentValue: number;
  currentValueUSDString: string;
  setCurrentValue: (value: number) => void;
  setCurrentValueUSDString: (text: string) => void;
  setIsKeypadOpen: (isOpen: boolean) => void;
};

/** The keypad for the stake. */
export function BetKeypad({
  ref,
  isKeypadOpen,
  currentValueUSDString,
  setCurrentValue,
  setCurrentValueUSDString,
  setIsKeypadOpen,
}: KeypadProps) {
  useImperativeHandle(ref, () => ({ handleAmountPress: () => setIsKeypadOpen(true) }));
  if (!isKeypadOpen) return null;
  return (
    <Keypad
      value={currentValueUSDString}
      decimals={CENTS}
      onChange={({ value }) => {
        if (Number(value) > MOST) return;
        setCurrentValueUSDString(value);
        setCurrentValue(Number(value) || 0);
      }}
    />
  );
}

type QuickProps = { onSelectAmount: (amount: number) => void; disabled?: boolean; selected?: number };

/** Buttons for common stakes. */
export function PredictQuickAmounts({ onSelectAmount, disabled = false, selected }: QuickProps) {
  const tw = useTailwind();
  return (
    <View style={tw('py-1')}>
      <QuickAmounts
        amounts={QUICK_AMOUNTS.map((amount) => ({
          label: formatPrice(amount),
          isSelected: amount === selected,
          testID: `predict-quick-amount-${amount}`,
          onPress: disabled
            ? undefined
            : () => {
                void playImpact(ImpactMoment.QuickAmountSelection);
                onSelectAmount(amount);
              },
        }))}
      />
    </View>
  );
}
