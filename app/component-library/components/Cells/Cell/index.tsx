/*
 * Builds list rows around the same `CellBase` content, differing in how they are pressed and how
 * they show selection. `Cell` looks up the component for a `variant` and hands it the remaining
 * props. The parent owns the selection: `isSelected` comes in as a prop and no row here changes
 * it.
 */
import { SelectableRow } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { CheckboxMark } from '../../Form/Checkbox';
import { RowButton, type RowButtonProps } from '../../List/MultiSelectButtonListItem';
import { CellBase, type CellBaseProps } from '../CellBase';

export const CellVariant = {
  Display: 'Display',
  Select: 'Select',
  MultiSelect: 'MultiSelect',
  SelectWithMenu: 'SelectWithMenu',
} as const;
export type CellVariant = (typeof CellVariant)[keyof typeof CellVariant];

type CellSelectProps = CellBaseProps & {
  isSelected?: boolean;
  isDisabled?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
};
type CellSelectWithMenuProps = CellSelectProps & RowButtonProps;
/**
 * One type covers the props of all variants, so a prop that a variant does not use still compiles.
 * `Display`, for example, ignores `onPress`.
 */
type CellProps = { variant: CellVariant } & CellSelectWithMenuProps;

/** A row for an account, a site or a network in a list with a single selection. */
export const CellSelect = memo(function CellSelect({
  isSelected = false,
  isDisabled,
  onPress,
  onLongPress,
  testID,
  ...content
}: CellSelectProps) {
  // The test ID goes to the pressable row and is kept out of `content`, so `CellBase` does not
  // repeat it.
  const row = { isSelected, isDisabled, onPress, onLongPress, testID };
  return (
    <SelectableRow {...row}>
      <CellBase {...content} />
    </SelectableRow>
  );
});

/** A row for an account, a site or a network in a list with multiple selection. */
export const CellMultiSelect = memo(function CellMultiSelect({
  isSelected = false,
  isDisabled,
  onPress,
  onLongPress,
  testID,
  ...content
}: CellSelectProps) {
  // `isSelected` is left out on purpose of this object: the row shows it with the checkbox mark
  // and tells screen readers through `aria-checked`.
  const row = { isDisabled, onPress, onLongPress, testID };
  return (
    <SelectableRow accessibilityRole="checkbox" aria-checked={isSelected} {...row}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 16 }}>
        <CheckboxMark isChecked={isSelected} />
        <View style={{ flex: 1 }}>
          <CellBase {...content} />
        </View>
      </View>
    </SelectableRow>
  );
});

/** Like `CellSelect`, with a menu button for further actions. */
export const CellSelectWithMenu = memo(function CellSelectWithMenu({
  buttonIcon,
  showButtonIcon,
  buttonProps,
  ...cell
}: CellSelectWithMenuProps) {
  // The menu button is a sibling of the row, not a child, so pressing it does not press the row.
  // `isDisabled` reaches only the row.
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      <View style={{ flex: 1 }}>
        <CellSelect {...cell} />
      </View>
      <RowButton buttonIcon={buttonIcon} showButtonIcon={showButtonIcon} buttonProps={buttonProps} />
    </View>
  );
});

/**
 * Keys must match the values of `CellVariant`, because `Cell` indexes this object with them.
 */
const CELL_BY_VARIANT = {
  Display: CellBase,
  Select: CellSelect,
  MultiSelect: CellMultiSelect,
  SelectWithMenu: CellSelectWithMenu,
};

export const Cell = memo(function Cell({ variant, ...props }: CellProps) {
  const Variant = CELL_BY_VARIANT[variant];
  return <Variant {...props} />;
});
