import { TextVariant } from '../Text/types';
import { HeaderStandard, type HeaderStandardProps } from './HeaderStandard';

/** The bar of a screen that a tab opens: a larger title and no way back. */
export function HeaderRoot({ titleProps, ...props }: Omit<HeaderStandardProps, 'onBack' | 'backButtonProps'>) {
  return <HeaderStandard {...props} titleProps={{ variant: TextVariant.HeadingMd, ...titleProps }} />;
}
