/*
 * Lets the user pick one option from a fixed list, with a button that shows the current option and
 * a sheet that offers them all. Neither part keeps the choice: the owner passes `value`, shows the
 * sheet when `onOpen` is called and takes the new option from `onChange`. `Option` ties the parts
 * together, so the compiler demands a label for each option.
 */
import { type BottomSheetRef, FilterButton, Icon, IconSize, ListItem } from '@nembra/design-system';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings, type TextKey } from '~/locales/i18n';
import { FilterOptionSheetSelectorsIDs } from '../testIds';

type SelectorProps<Option extends string> = {
  title: TextKey;
  options: readonly Option[];
  labels: Readonly<Record<Option, TextKey>>;
  value: Option;
  onOpen: () => void;
  testID?: string;
  selectorTestID: string;
};

/** Shows the active filter or sort order of a list. A press opens the other options. */
export function FilterSelector<Option extends string>({
  title,
  labels,
  value,
  onOpen,
  testID,
  selectorTestID,
}: SelectorProps<Option>) {
  // The button shows just the option, so its spoken label puts the title in front, in the form
  // "title: option".
  return (
    <View testID={testID}>
      <FilterButton
        onPress={onOpen}
        accessibilityLabel={`${strings(title)}: ${strings(labels[value])}`}
        endAccessory={<Icon name="ArrowDown" size={IconSize.Sm} />}
        testID={selectorTestID}
      >
        {strings(labels[value])}
      </FilterButton>
    </View>
  );
}

/**
 * Takes its shared props from the selector's, so that one object with title, options and labels
 * can be spread into both components.
 */
export type FilterOptionSheetProps<Option extends string> = Pick<
  SelectorProps<Option>,
  'title' | 'options' | 'labels' | 'value' | 'testID'
> & {
  onChange: (option: Option) => void;
  onClose: () => void;
  getOptionTestID: (option: string) => string;
  backdropTestID: string;
};

export function FilterOptionSheet<Option extends string>({
  title,
  options,
  labels,
  value,
  onChange,
  onClose,
  getOptionTestID,
  testID,
  backdropTestID,
}: FilterOptionSheetProps<Option>) {
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={strings(title)}
      onClose={onClose}
      closeButtonProps={{ testID: FilterOptionSheetSelectorsIDs.CLOSE_BUTTON }}
      testID={testID}
      backdropTestID={backdropTestID}
    >
      {options.map((option) => (
        <ListItem
          key={option}
          variant="one-line"
          title={strings(labels[option])}
          isSelected={option === value}
          onPress={() => {
            // The choice is reported before the sheet is asked to close through its ref. A press
            // on the active option reports it again, so `onChange` must accept an unchanged value.
            onChange(option);
            sheet.current?.onCloseBottomSheet();
          }}
          testID={getOptionTestID(option)}
        />
      ))}
    </TitledSheet>
  );
}
