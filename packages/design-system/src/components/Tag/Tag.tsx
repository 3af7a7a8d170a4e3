/*
 * Draws a short label on a coloured background, with an optional icon or other accessory before
 * it. The severity picks the background, text and icon colours from three tables, and `BoxRow`
 * lays out the result.
 */
import type { ReactNode } from 'react';
import { FontWeight } from '../../fonts/fontFace';
import { useOneLine } from '../../useTextScale';
import { BoxRow } from '../Box/BoxRow';
import { BoxBackgroundColor, type BoxProps } from '../Box/types';
import { Icon } from '../Icon/Icon';
import { IconColor, type IconName, IconSize } from '../Icon/types';
import { TextColor, type TextProps, TextVariant } from '../Text/types';

/**
 * The values are the keys of the three tables below, so a new severity needs an entry in each of
 * them; the `Record` types make a missing one a compile error.
 */
export const TagSeverity = {
  Neutral: 'neutral',
  Success: 'success',
  Danger: 'danger',
  Warning: 'warning',
  Info: 'info',
} as const;
export type TagSeverity = (typeof TagSeverity)[keyof typeof TagSeverity];

export const MAP_TAG_SEVERITY_BACKGROUND: Record<TagSeverity, BoxBackgroundColor> = {
  neutral: BoxBackgroundColor.BackgroundMuted,
  success: BoxBackgroundColor.SuccessMuted,
  danger: BoxBackgroundColor.ErrorMuted,
  warning: BoxBackgroundColor.WarningMuted,
  info: BoxBackgroundColor.InfoMuted,
};

export const MAP_TAG_SEVERITY_TEXT_COLOR: Record<TagSeverity, TextColor> = {
  neutral: TextColor.TextAlternative,
  success: TextColor.SuccessDefault,
  danger: TextColor.ErrorDefault,
  warning: TextColor.WarningDefault,
  info: TextColor.InfoDefault,
};

/**
 * Separate from the text colours because `Icon` takes an `IconColor`, not a `TextColor`.
 */
export const MAP_TAG_SEVERITY_ICON_COLOR: Record<TagSeverity, IconColor> = {
  neutral: IconColor.IconAlternative,
  success: IconColor.SuccessDefault,
  danger: IconColor.ErrorDefault,
  warning: IconColor.WarningDefault,
  info: IconColor.InfoDefault,
};

export type TagProps = BoxProps & {
  children: ReactNode;
  severity?: TagSeverity;
  startIconName?: IconName;
  /**
   * Used only without a `startIconName`; when both are given, the icon wins.
   */
  startAccessory?: ReactNode;
  /**
   * Merged over the tag's own text settings, so one key, such as `color`, can change while the
   * others stay.
   */
  textProps?: Partial<TextProps>;
};

/**
 * A caller's `backgroundColor` arrives through `props`, after the severity's, and replaces it. The
 * icon and text keep the severity's colours unless `textProps` says otherwise. Extra classes are
 * appended to the tag's own rather than replacing them.
 */
export function Tag({
  children,
  severity = TagSeverity.Neutral,
  startIconName,
  startAccessory,
  textProps,
  twClassName = '',
  ...props
}: TagProps) {
  const numberOfLines = useOneLine();
  return (
    <BoxRow
      backgroundColor={MAP_TAG_SEVERITY_BACKGROUND[severity]}
      startAccessory={
        startIconName ? (
          <Icon name={startIconName} size={IconSize.Xs} color={MAP_TAG_SEVERITY_ICON_COLOR[severity]} />
        ) : (
          startAccessory
        )
      }
      textProps={{
        variant: TextVariant.BodyXs,
        fontWeight: FontWeight.Medium,
        color: MAP_TAG_SEVERITY_TEXT_COLOR[severity],
        numberOfLines,
        ...textProps,
      }}
      {...props}
      twClassName={`self-start rounded-md px-1.5 py-0.5 ${twClassName}`}
    >
      {children}
    </BoxRow>
  );
}
