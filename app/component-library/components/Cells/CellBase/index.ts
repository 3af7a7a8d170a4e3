export { CellBase, DEFAULT_CELLBASE_AVATAR_SIZE } from './CellBase';
export type * from './types';
