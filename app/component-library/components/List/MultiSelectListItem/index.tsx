/*
 * Lays out a row that acts as one checkbox, with the mark drawn before the columns.
 */
import { layout, SelectableRow } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { CheckboxMark } from '../../Form/Checkbox';
import { DEFAULT_LISTITEM_GAP, type ListItemSelectProps, VerticalAlignment } from '../ListItemSelect';

export const MultiSelectListItem = memo(function MultiSelectListItem({
  children,
  isSelected = false,
  gap = DEFAULT_LISTITEM_GAP,
  verticalAlignment = VerticalAlignment.Center,
  style,
  ...props
}: ListItemSelectProps) {
  // `isSelected` is taken out of the props and does not reach `SelectableRow`; the mark and
  // `aria-checked` show the state instead. Both accessibility props come before the spread, so a
  // caller can replace them.
  return (
    <SelectableRow accessibilityRole="checkbox" aria-checked={isSelected} {...props}>
      <View
        style={[
          { minHeight: layout.row, paddingVertical: 8, flexDirection: 'row', alignItems: verticalAlignment, gap },
          style,
        ]}
      >
        <CheckboxMark isChecked={isSelected} />
        {children}
      </View>
    </SelectableRow>
  );
});
