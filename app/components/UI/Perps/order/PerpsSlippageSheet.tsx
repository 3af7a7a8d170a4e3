import {
  type BottomSheetRef,
  Button,
  ButtonIcon,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { QuickAmounts } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { usePerpsMaxSlippage } from '../hooks/usePerpsMaxSlippage';
import {
  bpsToPercent,
  PERPS_SLIPPAGE_MAX_BPS,
  PERPS_SLIPPAGE_MIN_BPS,
  PERPS_SLIPPAGE_QUICK_PICKS_BPS,
  PERPS_SLIPPAGE_STEP_BPS,
} from '../maths/slippage';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';

export const writeBps = (bps: number): string => withDecimalMark(locale, String(bpsToPercent(bps)));

/** Sets the slippage limit for all market orders. */
export function PerpsSlippageSheet({ onClose }: { onClose: () => void }) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const { maxSlippageBps, setMaxSlippage } = usePerpsMaxSlippage();
  const [bps, setBps] = useState(maxSlippageBps);
  const stepBy = (step: number) =>
    setBps((value) => Math.min(PERPS_SLIPPAGE_MAX_BPS, Math.max(PERPS_SLIPPAGE_MIN_BPS, value + step)));
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.slippage.title')}
      goBack={onClose}
      testID={ids.SLIPPAGE_SHEET}
      footer={
        <Button
          isFullWidth
          onPress={() => {
            setMaxSlippage(bps);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={ids.SLIPPAGE_SAVE}
        >
          {strings('perps.slippage.save')}
        </Button>
      }
    >
      <View style={tw('gap-4')}>
        <View style={tw('flex-row items-center justify-between')}>
          <ButtonIcon
            iconName="Minus"
            accessibilityLabel={strings('perps.slippage.less')}
            onPress={() => stepBy(-PERPS_SLIPPAGE_STEP_BPS)}
            isDisabled={bps <= PERPS_SLIPPAGE_MIN_BPS}
          />
          <Text variant={TextVariant.DisplayMd} aria-live="polite">
            {formatPercent(bpsToPercent(bps))}
          </Text>
          <ButtonIcon
            iconName="Add"
            accessibilityLabel={strings('perps.slippage.more')}
            onPress={() => stepBy(PERPS_SLIPPAGE_STEP_BPS)}
            isDisabled={bps >= PERPS_SLIPPAGE_MAX_BPS}
          />
        </View>
        <QuickAmounts
          amounts={PERPS_SLIPPAGE_QUICK_PICKS_BPS.map((pick) => ({
            label: formatPercent(bpsToPercent(pick)),
            isSelected: pick === bps,
            onPress: () => setBps(pick),
          }))}
        />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('perps.slippage.text')}
        </Text>
      </View>
    </TitledSheet>
  );
}
