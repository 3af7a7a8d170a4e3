import { FilterButton, useTailwind } from '@nembra/design-system';
import { useEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';

export const PREDICT_CHIP_LIST_TEST_IDS = {
  CONTAINER: 'predict-chip-list',
  CHIP: 'predict-chip',
  CHIP_LABEL: 'predict-chip-label',
} as const;

export const getPredictChipTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP}-${key}`;
export const getPredictChipLabelTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP_LABEL}-${key}`;

type ChipLayout = { x: number; width: number };
const PADDING = 16;

/** How far the row must scroll to show a chip with its neighbours; null until they have been measured. */
export function calculateChipScrollX({
  selectedIndex,
  chipCount,
  chipLayouts,
  viewportWidth,
}: {
  selectedIndex: number;
  chipCount: number;
  chipLayouts: ReadonlyMap<number, ChipLayout>;
  viewportWidth: number;
}): number | null {
  const selected = chipLayouts.get(selectedIndex);
  const left = chipLayouts.get(Math.max(0, selectedIndex - 1));
  const right = chipLayouts.get(Math.min(chipCount - 1, selectedIndex + 1));
  if (!selected || !left || !right) return null;
  const start = left.x - PADDING;
  const width = right.x + right.width + PADDING - start;
  const wanted =
    width <= viewportWidth ? start - (viewportWidth - width) / 2 : selected.x + selected.width / 2 - viewportWidth / 2;
  return Math.max(0, wanted);
}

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
