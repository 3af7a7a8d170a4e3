/*
 * Draws filter chips in a scroller and reports the key of a pressed one. It keeps no selection
 * itself: the parent passes selectedKey back in, and a chip is highlighted when its key equals it.
 */
import { FilterButton } from '@nembra/design-system';
import { ChipScroller } from '../parts/ChipScroller';

export const PREDICT_CHIP_LIST_TEST_IDS = {
  CONTAINER: 'predict-chip-list',
  CHIP: 'predict-chip',
  CHIP_LABEL: 'predict-chip-label',
} as const;

/**
 * The key 'nfl' gives 'predict-chip-nfl', and its label gets 'predict-chip-label-nfl'.
 */
export const getPredictChipTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP}-${key}`;
export const getPredictChipLabelTestId = (key: string) => `${PREDICT_CHIP_LIST_TEST_IDS.CHIP_LABEL}-${key}`;

type Chip = { key: string; label: string };
type Props = {
  chips: readonly Chip[];
  /**
   * If undefined, no chip is highlighted.
   */
  selectedKey: string | undefined;
  onSelect: (key: string) => void;
};

/** A row of filters, one of which is selected. */
export function PredictChipRow({ chips, selectedKey, onSelect }: Props) {
  return (
    <ChipScroller
      items={chips}
      keyOf={keyOf}
      selectedKey={selectedKey}
      testID={PREDICT_CHIP_LIST_TEST_IDS.CONTAINER}
      renderItem={({ key, label }) => (
        <FilterButton
          isSelected={key === selectedKey}
          onPress={() => onSelect(key)}
          textProps={{ testID: getPredictChipLabelTestId(key) }}
          testID={getPredictChipTestId(key)}
        >
          {label}
        </FilterButton>
      )}
    />
  );
}

const keyOf = ({ key }: Chip) => key;
