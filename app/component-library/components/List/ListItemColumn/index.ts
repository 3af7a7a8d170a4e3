export { DEFAULT_LISTITEMCOLUMN_WIDTHTYPE, ListItemColumn, TESTID_LISTITEMCOLUMN } from './ListItemColumn';
export { type ListItemColumnProps, WidthType } from './types';
