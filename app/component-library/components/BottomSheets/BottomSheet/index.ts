export { BottomSheet as default } from './BottomSheet';
export type * from './types';
