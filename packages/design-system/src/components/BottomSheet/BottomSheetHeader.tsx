import { HeaderStandard, type HeaderStandardProps } from '../Header/HeaderStandard';
import { TextVariant } from '../Text/types';

export function BottomSheetHeader({ children, titleProps, ...props }: Omit<HeaderStandardProps, 'title'>) {
  return <HeaderStandard {...props} title={children} titleProps={{ variant: TextVariant.HeadingSm, ...titleProps }} />;
}
