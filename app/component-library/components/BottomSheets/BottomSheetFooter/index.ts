export * from './BottomSheetFooter';
export { BottomSheetFooter as default } from './BottomSheetFooter';
export * from './types';
