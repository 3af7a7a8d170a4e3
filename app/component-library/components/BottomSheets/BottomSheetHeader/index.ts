export { BOTTOM_SHEET_HEADER_VARIANT_MAP, BottomSheetHeader } from './BottomSheetHeader';
export { type BottomSheetHeaderProps, BottomSheetHeaderVariant } from './types';
