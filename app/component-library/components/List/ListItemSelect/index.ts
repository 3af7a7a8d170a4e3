export { DEFAULT_LISTITEM_GAP, ListItemSelect } from './ListItemSelect';
export { type ListItemSelectProps, VerticalAlignment } from './types';
