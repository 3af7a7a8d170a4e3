import { FontWeight } from '../../fonts/fontFace';
import { TextVariant } from '../Text/types';
import { TitleStandard, type TitleStandardProps } from './TitleStandard';

/** The title of a feature's first screen, such as its total balance. */
export function TitleHub({ titleProps, ...props }: TitleStandardProps) {
  return (
    <TitleStandard
      {...props}
      titleProps={{ variant: TextVariant.DisplayLg, fontWeight: FontWeight.Medium, ...titleProps }}
    />
  );
}
