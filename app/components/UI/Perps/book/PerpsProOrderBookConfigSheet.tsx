/*
 * Offers the price steps as a grid of chips in a bottom sheet, with the current step marked.
 * Pressing a chip asks the sheet to close and hands it a callback that reports the step to the
 * parent. The parent owns the chosen step and decides whether the sheet is mounted.
 */
import {
  type BottomSheetRef,
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { playSelection } from '~/util/haptics';
import { PerpsOrderBookSelectorsIDs as ids } from '../testIds';
import { formatOrderBookPrice, getOrderBookPriceFormat } from './orderBookGrouping';

/**
 * The step sets its own price format, and the dollar sign is dropped. The grouping button of the
 * order book uses this too, so its text matches the chips.
 */
export const writeStep = (step: number) => formatOrderBookPrice(step, getOrderBookPriceFormat(step)).replace('$', '');

/** Chooses the price step of the order book. The choice is applied once the sheet has closed. */
export function PerpsProOrderBookConfigSheet({
  steps,
  step: chosen,
  onChoose,
  onClose,
}: {
  steps: readonly number[];
  /**
   * Without a step, no chip is marked as selected.
   */
  step?: number;
  onChoose: (step: number) => void;
  onClose: () => void;
}) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('perps.order_book.step')} goBack={onClose} testID={ids.GROUPING_SHEET}>
      <Text color={TextColor.TextAlternative} twClassName="pb-4">
        {strings('perps.order_book.step_text')}
      </Text>
      <View style={tw('gap-3')} accessibilityRole="radiogroup">
        {chunkOptions(steps).map((row) => (
          <View key={row[0]} style={tw('flex-row gap-3')}>
            {row.map((step) => (
              <OptionChip
                key={step}
                label={writeStep(step)}
                isSelected={step === chosen}
                onPress={() => {
                  // The haptic feedback isn't awaited, so it doesn't hold up closing.
                  void playSelection();
                  sheet.current?.onCloseBottomSheet(() => onChoose(step));
                }}
                testID={`${ids.GROUPING_OPTION}${step}`}
              />
            ))}
          </View>
        ))}
      </View>
    </TitledSheet>
  );
}

const ROW = 3;

/**
 * Splits the options into rows in their given order. Seven options make Math.ceil(7 / 3) = 3 rows
 * of 3, 3 and 1, as slice stops at the end of the list. No options make no rows, so each row has a
 * first item to serve as its key.
 */
function chunkOptions<Option>(options: readonly Option[]): Option[][] {
  const rows = Array.from({ length: Math.ceil(options.length / ROW) });
  return rows.map((_, index) => options.slice(index * ROW, (index + 1) * ROW));
}

/**
 * Chips share the width of their row equally, so one alone in the last row fills it.
 */
function OptionChip({
  label,
  isSelected,
  onPress,
  testID,
}: {
  label: string;
  isSelected: boolean;
  onPress: () => void;
  testID: string;
}) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      drawnSize={40}
      aria-selected={isSelected}
      style={tw(
        'min-h-10 flex-1 items-center justify-center rounded-xl border',
        isSelected ? 'border-default bg-muted' : 'border-muted',
      )}
      testID={testID}
    >
      <Text
        variant={TextVariant.BodySm}
        fontWeight={FontWeight.Medium}
        color={isSelected ? TextColor.TextDefault : TextColor.TextAlternative}
      >
        {label}
      </Text>
    </Touchable>
  );
}
