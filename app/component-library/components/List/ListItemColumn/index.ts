export * from './ListItemColumn';
export { ListItemColumn as default } from './ListItemColumn';
export * from './types';
