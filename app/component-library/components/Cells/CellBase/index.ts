export { CellBase as default, DEFAULT_CELLBASE_AVATAR_SIZE } from './CellBase';
export type * from './types';
