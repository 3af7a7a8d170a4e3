/*
 * Maps the library's severities, text variants and colour names to those of the design system's
 * help text.
 */
import { HelpText as DrawnHelpText, HelpTextSeverity as DrawnSeverity, useThemeColors } from '@nembra/design-system';
import { COLOR_BY_TEXTCOLOR, LOOK_BY_TEXTVARIANT } from '../../Texts/Text/constants';
import type { TextColor, TextProps } from '../../Texts/Text/types';

export const HELPTEXT_TEST_ID = 'helptext';

export const HelpTextSeverity = {
  Default: 'Default',
  Error: 'Error',
  Danger: 'Danger',
  Warning: 'Warning',
  Success: 'Success',
  Info: 'Info',
} as const;
export type HelpTextSeverity = (typeof HelpTextSeverity)[keyof typeof HelpTextSeverity];

/**
 * `Error` and `Danger` are two names for one drawn severity, and `Default` passes none.
 */
const DRAWN_SEVERITY: Record<HelpTextSeverity, DrawnSeverity | undefined> = {
  Default: undefined,
  Error: DrawnSeverity.Danger,
  Danger: DrawnSeverity.Danger,
  Warning: DrawnSeverity.Warning,
  Success: DrawnSeverity.Success,
  Info: DrawnSeverity.Info,
};

/** A field's explanation or error message. */
export function HelpText({
  severity = HelpTextSeverity.Default,
  variant,
  color,
  style,
  ...props
}: TextProps & { severity?: HelpTextSeverity }) {
  // `color` may be a colour name or a raw colour. A name is resolved through the theme, and a
  // value that is not found is used as it is. Without a `color` the result is undefined and no
  // colour style is added below, so the severity's look is left alone.
  const own = useThemeColors()[COLOR_BY_TEXTCOLOR[color as TextColor]] ?? color;
  return (
    <DrawnHelpText
      testID={HELPTEXT_TEST_ID}
      severity={DRAWN_SEVERITY[severity]}
      {...(variant && LOOK_BY_TEXTVARIANT[variant])}
      {...props}
      style={[own !== undefined && { color: own }, style]}
    />
  );
}
