/*
 * Stacks a title above an optional subtitle. The title is the column's content and takes its text
 * style from `textProps`, while the subtitle is passed as the accessory below it. Callers can
 * restyle either text, or pass a subtitle element of their own.
 */
import type { ReactNode } from 'react';
import { FontWeight } from '../../fonts/fontFace';
import { BoxColumn } from '../Box/BoxColumn';
import { hasOnlyText, TextOrChildren } from '../Box/TextOrChildren';
import { BoxAlignItems, type BoxProps } from '../Box/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

export type HeaderStandardCenterColumnProps = Omit<BoxProps, 'children'> & {
  title?: ReactNode;
  titleProps?: Partial<TextProps>;
  subtitle?: ReactNode;
  subtitleProps?: Partial<TextProps>;
};

export function HeaderStandardCenterColumn({
  title,
  titleProps,
  subtitle,
  subtitleProps,
  ...props
}: HeaderStandardCenterColumnProps) {
  // The class is taken out so that it can be joined to `-mt-0.5` below. Left in the spread, it
  // would be overwritten.
  const { twClassName, ...subtitleText } = subtitleProps ?? {};
  // A subtitle that is only text gets the small, alternative style; other content is drawn as it
  // is, without `subtitleProps`. `props` comes last, so a caller's `alignItems` replaces the
  // centring, as `HeaderStandard` does with `Start`.
  return (
    <BoxColumn
      alignItems={BoxAlignItems.Center}
      textProps={{ variant: TextVariant.BodyMd, fontWeight: FontWeight.Bold, ...titleProps }}
      bottomAccessory={
        hasOnlyText(subtitle) ? (
          <TextOrChildren
            textProps={{
              variant: TextVariant.BodySm,
              color: TextColor.TextAlternative,
              ...subtitleText,
              twClassName: ['-mt-0.5', twClassName].filter(Boolean).join(' '),
            }}
          >
            {subtitle}
          </TextOrChildren>
        ) : (
          subtitle
        )
      }
      {...props}
    >
      {title}
    </BoxColumn>
  );
}
