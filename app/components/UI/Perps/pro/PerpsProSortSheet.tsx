import { type BottomSheetRef, Button, ButtonRow, ListItem, SegmentedControl, useTailwind } from '@nembra/design-system';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import {
  DEFAULT_PRO_ORDER_SORT,
  DEFAULT_PRO_POSITION_SORT,
  type OrderSort,
  type PositionSort,
  PRO_ORDER_SORT_OPTIONS,
  PRO_POSITION_SORT_OPTIONS,
  type SortConfig,
} from './proSorting';

type SortSheetProps<Config> = {
  sortConfig: Config;
  onApply: (sortConfig: Config) => void;
  onClose: () => void;
  testID?: string;
};

export const PerpsProPositionsSortSheet = ({
  testID = 'perps-pro-positions-sort-sheet',
  ...props
}: SortSheetProps<PositionSort>) => (
  <PerpsProSortSheet
    {...props}
    options={PRO_POSITION_SORT_OPTIONS}
    defaultSort={DEFAULT_PRO_POSITION_SORT}
    testID={testID}
  />
);

export const PerpsProOrdersSortSheet = ({
  testID = 'perps-pro-orders-sort-sheet',
  ...props
}: SortSheetProps<OrderSort>) => (
  <PerpsProSortSheet {...props} options={PRO_ORDER_SORT_OPTIONS} defaultSort={DEFAULT_PRO_ORDER_SORT} testID={testID} />
);

/** Sets a list's sort field and direction. */
function PerpsProSortSheet<Field extends string>({
  options,
  sortConfig,
  defaultSort,
  onApply,
  onClose,
  testID,
}: SortSheetProps<SortConfig<Field>> & {
  options: readonly {
    id: Field;
    labelKey: ((typeof PRO_POSITION_SORT_OPTIONS)[number] | (typeof PRO_ORDER_SORT_OPTIONS)[number])['labelKey'];
  }[];
  defaultSort: SortConfig<Field>;
}) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const [{ field, direction }, setConfig] = useState(sortConfig);
  const apply = (config: SortConfig<Field>) => {
    onApply(config);
    sheet.current?.onCloseBottomSheet();
  };
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.pro_positions_panel.sort.title')}
      goBack={onClose}
      testID={testID}
      footer={
        <ButtonRow>
          <Button isFullWidth variant="secondary" onPress={() => apply(defaultSort)} testID={`${testID}-clear`}>
            {strings('perps.pro_positions_panel.sort.clear')}
          </Button>
          <Button isFullWidth onPress={() => apply({ field, direction })} testID={`${testID}-apply`}>
            {strings('perps.pro_positions_panel.sort.apply')}
          </Button>
        </ButtonRow>
      }
    >
      {options.map(({ id, labelKey }) => (
        <ListItem
          key={id}
          title={strings(labelKey)}
          isSelected={id === field}
          onPress={() => setConfig({ field: id, direction })}
          testID={`${testID}-${id}`}
        />
      ))}
      <View style={tw('pt-4')}>
        <SegmentedControl
          options={[
            { value: 'desc', label: strings('perps.pro_positions_panel.sort.highest') },
            { value: 'asc', label: strings('perps.pro_positions_panel.sort.lowest') },
          ]}
          value={direction}
          onChange={(next) => setConfig({ field, direction: next })}
        />
      </View>
    </TitledSheet>
  );
}
