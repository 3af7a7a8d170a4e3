import { FontWeight } from '../../fonts/fontFace';
import { TextVariant } from '../Text/types';
import { TitleStandard, type TitleStandardProps } from './TitleStandard';

/** The title of an area's first screen, such as the amount that lies in it. */
export function TitleHub({ titleProps, ...props }: TitleStandardProps) {
  return (
    <TitleStandard
      {...props}
      titleProps={{ variant: TextVariant.DisplayLg, fontWeight: FontWeight.Medium, ...titleProps }}
    />
  );
}
