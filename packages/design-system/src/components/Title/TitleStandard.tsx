/*
 * Stacks an optional accessory, a title row and a second line in a box. Both rows are built alike:
 * `BoxRow` gets the content, an accessory at its end and text settings that the caller can
 * override one by one. The other title components wrap this one and mainly change its defaults.
 */
import type { ReactNode } from 'react';
import { FontWeight } from '../../fonts/fontFace';
import { Box } from '../Box/Box';
import { BoxRow, type BoxRowProps } from '../Box/BoxRow';
import type { BoxProps } from '../Box/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

export type TitleStandardProps = Omit<BoxProps, 'children'> & {
  title?: ReactNode;
  /**
   * Placed after `titleWrapperProps`, so an `endAccessory` given there has no effect; the same
   * goes for its `textProps`.
   */
  titleEndAccessory?: ReactNode;
  topAccessory?: ReactNode;
  /** Shown only without a `bottomLabel`. */
  bottomAccessory?: ReactNode;
  bottomLabel?: ReactNode;
  bottomLabelEndAccessory?: ReactNode;
  /**
   * Its `style` is added after the default one instead of replacing it, so the title can still
   * shrink beside its accessory.
   */
  titleProps?: Partial<TextProps>;
  titleWrapperProps?: Partial<BoxRowProps>;
  bottomLabelProps?: Partial<TextProps>;
  /**
   * Follows the same rules as `titleWrapperProps`, and is unused without a `bottomLabel`.
   */
  bottomLabelWrapperProps?: Partial<BoxRowProps>;
};

/** The large title in a screen's content. */
export function TitleStandard({
  title,
  titleEndAccessory,
  topAccessory,
  bottomAccessory,
  bottomLabel,
  bottomLabelEndAccessory,
  titleProps,
  titleWrapperProps,
  bottomLabelProps,
  bottomLabelWrapperProps,
  twClassName = '',
  ...props
}: TitleStandardProps) {
  // `gap` and the classes come before `props`, so a wrapper such as `TitleAlert` can set its own
  // gap.
  return (
    <Box gap={1} twClassName={twClassName} {...props}>
      {topAccessory}
      <BoxRow
        gap={2}
        {...titleWrapperProps}
        endAccessory={titleEndAccessory}
        textProps={{
          variant: TextVariant.HeadingLg,
          accessibilityRole: 'header',
          ...titleProps,
          style: [{ flexShrink: 1 }, titleProps?.style],
        }}
      >
        {title}
      </BoxRow>
      {bottomLabel ? (
        <BoxRow
          gap={2}
          {...bottomLabelWrapperProps}
          endAccessory={bottomLabelEndAccessory}
          textProps={{
            variant: TextVariant.BodySm,
            fontWeight: FontWeight.Medium,
            color: TextColor.TextAlternative,
            ...bottomLabelProps,
            style: [{ flexShrink: 1 }, bottomLabelProps?.style],
          }}
        >
          {bottomLabel}
        </BoxRow>
      ) : (
        bottomAccessory
      )}
    </Box>
  );
}
TitleStandard.displayName = 'TitleStandard';
