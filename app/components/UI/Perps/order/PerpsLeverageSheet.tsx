import {
  type BottomSheetRef,
  Button,
  KeyValueRow,
  Slider,
  Text,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { QuickAmounts } from '~/components/UI/AmountEntry';
import { strings } from '~/locales/i18n';
import { formatPerpsPrice } from '~/util/perps';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';

export const writeLeverage = (leverage: number): string => `${leverage}x`;

const PICKS = [2, 3, 5, 10, 20, 40];

/** At most four round values up to the market's maximum. */
export function getLeverageMarks(maximum: number): { value: number; label: string }[] {
  const step = [1, 2, 5, 10, 20].find((one) => maximum / one <= 5) ?? 50;
  const count = Math.ceil(maximum / step) - 1;
  return Array.from({ length: count }, (_, index) => (index + 1) * step)
    .filter((value) => value > 1)
    .map((value) => ({ value, label: writeLeverage(value) }));
}

/** Sets the leverage, and shows the resulting liquidation price. */
export function PerpsLeverageSheet({
  leverage,
  minLeverage,
  maxLeverage,
  getLiquidationPrice,
  onConfirm,
  onClose,
}: {
  leverage: number;
  minLeverage: number;
  maxLeverage: number;
  getLiquidationPrice: (leverage: number) => number | undefined;
  onConfirm: (leverage: number, source?: 'slider' | 'preset') => void;
  onClose: () => void;
}) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [chosen, setChosen] = useState<{ value: number; source?: 'slider' | 'preset' }>({ value: leverage });
  const price = getLiquidationPrice(chosen.value);
  const picks = PICKS.filter((pick) => pick >= minLeverage && pick <= maxLeverage).slice(-5);
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.order.leverage')}
      goBack={onClose}
      testID={ids.LEVERAGE_SHEET}
      footer={
        <Button
          isFullWidth
          onPress={() => {
            onConfirm(chosen.value, chosen.source);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={ids.LEVERAGE_CONFIRM}
        >
          {strings('perps.order.set')}
        </Button>
      }
    >
      <View style={tw('gap-4')}>
        <Text variant={TextVariant.DisplayMd} testID={ids.LEVERAGE_VALUE}>
          {writeLeverage(chosen.value)}
        </Text>
        <Slider
          value={chosen.value}
          minimumValue={minLeverage}
          maximumValue={maxLeverage}
          marks={getLeverageMarks(maxLeverage)}
          showRangeLabels
          formatValue={writeLeverage}
          onValueChange={(value) => setChosen({ value, source: 'slider' })}
          accessibilityLabel={strings('perps.order.leverage')}
          testID={ids.LEVERAGE_SHEET_SLIDER}
        />
        <QuickAmounts
          amounts={picks.map((value) => ({
            label: writeLeverage(value),
            isSelected: value === chosen.value,
            onPress: () => setChosen({ value, source: 'preset' }),
          }))}
        />
        <KeyValueRow
          keyLabel={strings('perps.order.liquidation_price')}
          value={price === undefined ? strings('perps.position.no_liquidation') : formatPerpsPrice(price)}
        />
      </View>
    </TitledSheet>
  );
}
