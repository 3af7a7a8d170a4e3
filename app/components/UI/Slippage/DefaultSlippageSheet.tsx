import { type BottomSheetRef, Button, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { DefaultSlippageButtonGroup } from './DefaultSlippageButtonGroup';
import { AUTO_SLIPPAGE_VALUE, DEFAULT_SLIPPAGE_OPTIONS } from './slippageConfig';
import { SlippageSelectorsIDs } from './testIds';
import { useGetSlippageOptions } from './useGetSlippageOptions';

type DefaultSlippageSheetProps = {
  /** In percent, or "auto". */
  slippage: string | undefined;
  onConfirm(slippage: string): void;
  /** Runs once the sheet has closed. */
  onCustom(): void;
  goBack(): void;
};

/** Asks how much less than the quoted amount a trade may deliver. */
export function DefaultSlippageSheet({ slippage, onConfirm, onCustom, goBack }: DefaultSlippageSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [chosen, setChosen] = useState(slippage ?? AUTO_SLIPPAGE_VALUE);
  const options = useGetSlippageOptions({
    allowCustomSlippage: true,
    slippageOptions: DEFAULT_SLIPPAGE_OPTIONS,
    slippage: chosen,
    onDefaultOptionPress: (option) => () => setChosen(String(option)),
    onCustomOptionPress: onCustom,
  });
  const confirm = () => {
    onConfirm(chosen);
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('bridge.slippage')}
      goBack={goBack}
      testID={SlippageSelectorsIDs.DEFAULT_SHEET}
      footer={
        <Button isFullWidth onPress={confirm} testID={SlippageSelectorsIDs.CONFIRM_BUTTON}>
          {strings('bridge.slippage_confirm')}
        </Button>
      }
    >
      <View style={tw('gap-6')}>
        <DefaultSlippageButtonGroup options={options} />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
          {strings('bridge.slippage_description')}
        </Text>
      </View>
    </TitledSheet>
  );
}
