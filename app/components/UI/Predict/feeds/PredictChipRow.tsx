import { FilterButton, useTailwind } from '@nembra/design-system';
import { useEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { type ChipLayout, calculateChipScrollX } from './chipScroll';

export const PREDICT_CHIP_LIST_TEST_IDS = {
  CONTAINER: 'predict-chip-list',
  CHIP: 'predict-chip',
  CHIP_LABEL: 'predict-chip-label',
} as const;

export const getPredictChipTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP}-${key}`;
export const getPredictChipLabelTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP_LABEL}-${key}`;

type Props = {
  chips: readonly { key: string; label: string }[];
  selectedKey: string | undefined;
  onSelect: (key: string) => void;
};

/** Filters of which one holds. */
export function PredictChipRow({ chips, selectedKey, onSelect }: Props) {
  const tw = useTailwind();
  const scroller = useRef<ScrollView>(null);
  const layouts = useRef(new Map<number, ChipLayout>());
  const viewport = useRef(0);
  const selectedIndex = chips.findIndex(({ key }) => key === selectedKey);

  useEffect(() => {
    const x = calculateChipScrollX({
      selectedIndex,
      chipCount: chips.length,
      chipLayouts: layouts.current,
      viewportWidth: viewport.current,
    });
    if (x !== null) scroller.current?.scrollTo({ x, animated: true });
  }, [selectedIndex, chips.length]);

  return (
    <ScrollView
      ref={scroller}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      onLayout={({ nativeEvent }) => {
        viewport.current = nativeEvent.layout.width;
      }}
      style={tw('grow-0')}
      contentContainerStyle={tw('gap-2 px-6 py-2')}
      testID={PREDICT_CHIP_LIST_TEST_IDS.CONTAINER}
    >
      {chips.map(({ key, label }, index) => (
        <View key={key} onLayout={({ nativeEvent }) => layouts.current.set(index, nativeEvent.layout)}>
          <FilterButton
            isSelected={key === selectedKey}
            onPress={() => onSelect(key)}
            textProps={{ testID: getPredictChipLabelTestId(key) }}
            testID={getPredictChipTestId(key)}
          >
            {label}
          </FilterButton>
        </View>
      ))}
    </ScrollView>
  );
}
