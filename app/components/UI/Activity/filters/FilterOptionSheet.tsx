import { Icon, IconColor, ListItem, useTailwind } from '@nembra/design-system';
import { type ReactNode, useRef } from 'react';
import { ScrollView } from 'react-native';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { BottomSheetHeader } from '~/component-library/components/BottomSheets/BottomSheetHeader';
import { useParams } from '~/util/navigation/navUtils';
import { FilterLocation, useTrackFilterClicked } from '../analytics';

type FilterSheetParams = { selected: string; onSelect(value: string): void };

type FilterOptionSheetProps = {
  title: string;
  filterType: string;
  options: readonly { value: string; label: string; avatar?: ReactNode }[];
  testID: string;
  optionTestIdPrefix: string;
};

/**
 * A sheet for choosing one value of a filter. The route's parameters contain the current value and receive the new one.
 */
export function FilterOptionSheet({ title, filterType, options, testID, optionTestIdPrefix }: FilterOptionSheetProps) {
  const tw = useTailwind();
  const sheet = useRef<BottomSheetRef>(null);
  const { selected, onSelect } = useParams<FilterSheetParams>();
  const trackFilterClicked = useTrackFilterClicked();

  const choose = (value: string) => {
    trackFilterClicked({ location: FilterLocation.Activity, filter_type: filterType, filter_value: value });
    onSelect(value);
    sheet.current?.onCloseBottomSheet();
  };

  return (
    <BottomSheet ref={sheet} accessibilityLabel={title} testID={testID}>
      <BottomSheetHeader onClose={() => sheet.current?.onCloseBottomSheet()}>{title}</BottomSheetHeader>
      <ScrollView role="radiogroup" contentContainerStyle={tw('px-6')}>
        {options.map(({ value, label, avatar }) => (
          <ListItem
            key={value}
            variant="one-line"
            testID={optionTestIdPrefix + value}
            avatar={avatar}
            title={label}
            isSelected={value === selected}
            endAccessory={value === selected ? <Icon name="Check" color={IconColor.PrimaryDefault} /> : undefined}
            onPress={() => choose(value)}
          />
        ))}
      </ScrollView>
    </BottomSheet>
  );
}
