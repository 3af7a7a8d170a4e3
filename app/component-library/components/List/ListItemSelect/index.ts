export { DEFAULT_LISTITEM_GAP, ListItemSelect as default } from './ListItemSelect';
export * from './types';
