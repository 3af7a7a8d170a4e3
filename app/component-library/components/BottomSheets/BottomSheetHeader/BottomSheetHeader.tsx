import { HeaderStandard } from '@nembra/design-system';
import { HEADERBASE_VARIANT_TEXT_VARIANTS, HeaderBaseVariant } from '../../Headers/HeaderBase';
import { type BottomSheetHeaderProps, BottomSheetHeaderVariant } from './types';

export const BOTTOM_SHEET_HEADER_VARIANT_MAP: Record<BottomSheetHeaderVariant, HeaderBaseVariant> = {
  [BottomSheetHeaderVariant.Display]: HeaderBaseVariant.Display,
  [BottomSheetHeaderVariant.Compact]: HeaderBaseVariant.Compact,
};

/** The title of a sheet, with buttons to go back and to close. */
export function BottomSheetHeader({
  children,
  variant = BottomSheetHeaderVariant.Compact,
  ...props
}: BottomSheetHeaderProps) {
  const textVariant = HEADERBASE_VARIANT_TEXT_VARIANTS[BOTTOM_SHEET_HEADER_VARIANT_MAP[variant]];
  return <HeaderStandard {...props} title={children} titleProps={{ variant: textVariant, numberOfLines: 2 }} />;
}
