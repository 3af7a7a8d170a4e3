import { TextVariant } from '../Text/types';
import { HeaderStandard, type HeaderStandardProps } from './HeaderStandard';

/** The bar of a tab's first screen, with a larger title and no back button. */
export function HeaderRoot({ titleProps, ...props }: Omit<HeaderStandardProps, 'onBack' | 'backButtonProps'>) {
  return <HeaderStandard {...props} titleProps={{ variant: TextVariant.HeadingMd, ...titleProps }} />;
}
