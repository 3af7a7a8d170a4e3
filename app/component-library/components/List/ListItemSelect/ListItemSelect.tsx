/*
 * Lays out a selectable row: the design system supplies the pressable part, and the inner view
 * arranges the columns.
 */
import { layout, SelectableRow } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import { type ListItemSelectProps, VerticalAlignment } from './types';

export const DEFAULT_LISTITEM_GAP = 16;

/**
 * `style` goes to the inner view, after the defaults, and can override them. The selection, press
 * and accessibility props go to `SelectableRow`.
 */
export const ListItemSelect = memo(function ListItemSelect({
  children,
  gap = DEFAULT_LISTITEM_GAP,
  verticalAlignment = VerticalAlignment.Center,
  style,
  ...props
}: ListItemSelectProps) {
  return (
    <SelectableRow {...props}>
      <View
        style={[
          { minHeight: layout.row, paddingVertical: 8, flexDirection: 'row', alignItems: verticalAlignment, gap },
          style,
        ]}
      >
        {children}
      </View>
    </SelectableRow>
  );
});
