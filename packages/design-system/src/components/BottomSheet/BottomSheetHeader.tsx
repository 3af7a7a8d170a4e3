import { HeaderStandard, type HeaderStandardProps } from '../Header/HeaderStandard';
import { TextVariant } from '../Text/types';

/** The title of a sheet and its close button. */
export function BottomSheetHeader({ children, titleProps, ...props }: Omit<HeaderStandardProps, 'title'>) {
  return <HeaderStandard {...props} title={children} titleProps={{ variant: TextVariant.HeadingSm, ...titleProps }} />;
}
