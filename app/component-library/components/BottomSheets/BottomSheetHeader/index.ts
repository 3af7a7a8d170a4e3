export { BOTTOM_SHEET_HEADER_VARIANT_MAP, BottomSheetHeader as default } from './BottomSheetHeader';
export * from './types';
