import {
  type BottomSheetRef,
  Button,
  ButtonIcon,
  ButtonRow,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { BigNumber } from 'bignumber.js';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { Keypad, type KeypadChange, Keys } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { readTypedAmount } from '~/util/swaps';
import { HIGH_SLIPPAGE, slippageConfig } from './slippageConfig';
import { SlippageSelectorsIDs } from './testIds';
import { useShouldDisableCustomSlippageConfirm } from './useShouldDisableCustomSlippageConfirm';

const STEP = 0.1;
const DECIMALS = 2;

type CustomSlippageSheetProps = { slippage: string | undefined; onConfirm(slippage: string): void; goBack(): void };

/** Asks for a custom slippage. */
export function CustomSlippageSheet({ slippage, onConfirm, goBack }: CustomSlippageSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [text, setText] = useState(isNumber(slippage) ? slippage : '');
  const [isTyped, setIsTyped] = useState(false);
  const isOutside = useShouldDisableCustomSlippageConfirm({ inputAmount: text, slippageConfig });
  const isEmpty = !isNumber(text);
  const isHigh = Number(text) > HIGH_SLIPPAGE;
  const fontSize = calculateInputFontSize(text.length);

  const stepBy = (step: number) => {
    const next = new BigNumber(isEmpty ? 0 : text).plus(step);
    const { min_amount, max_amount } = slippageConfig;
    setText(BigNumber.min(BigNumber.max(next, min_amount), max_amount).toFixed());
  };
  // The first digit replaces the value of before: typed behind "0.5", "1.25" would become 0.51.
  const type = ({ value, pressedKey }: KeypadChange) => {
    setIsTyped(true);
    if (isTyped || pressedKey === Keys.Back) setText(value);
    else setText(pressedKey === Keys.Period ? '0.' : pressedKey);
  };
  const confirm = () => {
    onConfirm(String(readTypedAmount(text)));
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('bridge.custom_slippage')}
      goBack={goBack}
      testID={SlippageSelectorsIDs.CUSTOM_SHEET}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => sheet.current?.onCloseBottomSheet()}>
            {strings('bridge.cancel')}
          </Button>
          <Button
            isFullWidth
            isDisabled={isOutside || isEmpty}
            onPress={confirm}
            testID={SlippageSelectorsIDs.CONFIRM_BUTTON}
          >
            {strings('bridge.slippage_confirm')}
          </Button>
        </ButtonRow>
      }
    >
      <View style={tw('items-center gap-4')}>
        <View style={tw('flex-row items-center justify-evenly self-stretch')}>
          <ButtonIcon
            iconName="Minus"
            accessibilityLabel={strings('bridge.slippage_less')}
            onPress={() => stepBy(-STEP)}
          />
          <Text
            testID={SlippageSelectorsIDs.VALUE}
            aria-live="polite"
            fontWeight={FontWeight.Medium}
            color={isEmpty ? TextColor.TextMuted : TextColor.TextDefault}
            maxFontSizeMultiplier={1}
            style={inputStepperStyles(fontSize)}
          >
            {strings('amount_entry.percent', { percent: withDecimalMark(locale, text || '0') })}
          </Text>
          <ButtonIcon
            iconName="Add"
            accessibilityLabel={strings('bridge.slippage_more')}
            onPress={() => stepBy(STEP)}
          />
        </View>
        <Text
          variant={TextVariant.BodySm}
          color={
            isOutside && !isEmpty
              ? TextColor.ErrorDefault
              : isHigh
                ? TextColor.WarningDefault
                : TextColor.TextAlternative
          }
          twClassName="w-3/4 text-center"
        >
          {describe({ isOutside: isOutside && !isEmpty, isHigh, text })}
        </Text>
        <View style={tw('self-stretch')}>
          <Keypad value={text} decimals={DECIMALS} onChange={type} />
        </View>
      </View>
    </TitledSheet>
  );
}

const isNumber = (text: string | undefined): text is string => readTypedAmount(text) !== undefined;

function describe({ isOutside, isHigh, text }: { isOutside: boolean; isHigh: boolean; text: string }): string {
  if (isOutside) return strings('bridge.slippage_outside', { max: slippageConfig.max_amount });
  if (isHigh) return strings('bridge.slippage_high', { percent: withDecimalMark(locale, text) });
  return strings('bridge.slippage_description');
}

/** Long values get a smaller font, so that no digit is cut. */
export function calculateInputFontSize(length: number): number {
  return [40, 35, 30, 25][Math.max(0, Math.ceil(length / 5) - 2)] ?? 20;
}

const inputStepperStyles = (fontSize: number) =>
  ({ minWidth: 100, fontSize, lineHeight: fontSize * 1.25, textAlign: 'center' }) as const;
