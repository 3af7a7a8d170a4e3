/*
 * Lays out one column of a list row.
 */
import { View } from 'react-native';
import { type ListItemColumnProps, WidthType } from './types';

export const TESTID_LISTITEMCOLUMN = 'listitemcolumn';
export const DEFAULT_LISTITEMCOLUMN_WIDTHTYPE = WidthType.Auto;

/**
 * The zero minimum lets the column become narrower than its content, so that a long text cannot
 * push its neighbours out.
 */
const FILL = { flex: 1, minWidth: 0 };
const AUTO = { flexGrow: 0, flexShrink: 1 };

export function ListItemColumn({ widthType = DEFAULT_LISTITEMCOLUMN_WIDTHTYPE, style, children }: ListItemColumnProps) {
  return (
    <View testID={TESTID_LISTITEMCOLUMN} style={[widthType === WidthType.Auto ? AUTO : FILL, style]}>
      {children}
    </View>
  );
}
