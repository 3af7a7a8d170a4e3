import { Box } from '../Box/Box';
import { BoxAlignItems, BoxFlexDirection } from '../Box/types';
import { IconSize } from '../Icon/types';
import { Text } from '../Text/Text';
import { TextColor, type TextProps, TextVariant } from '../Text/types';
import { IconAlert } from './IconAlert';

/** Each value is also a value of the icon's severity. */
export const HelpTextSeverity = { Danger: 'danger', Warning: 'warning', Success: 'success', Info: 'info' } as const;
export type HelpTextSeverity = (typeof HelpTextSeverity)[keyof typeof HelpTextSeverity];

export const MAP_HELPTEXT_SEVERITY_COLOR: Record<HelpTextSeverity, TextColor> = {
  danger: TextColor.ErrorDefault,
  warning: TextColor.WarningDefault,
  success: TextColor.SuccessDefault,
  info: TextColor.InfoDefault,
};

export type HelpTextProps = TextProps & { severity?: HelpTextSeverity; showIcon?: boolean };

/** A hint or an error below a field. */
export function HelpText({
  severity,
  showIcon = false,
  color = TextColor.TextDefault,
  twClassName,
  style,
  testID,
  ...props
}: HelpTextProps) {
  const shown = severity ? MAP_HELPTEXT_SEVERITY_COLOR[severity] : color;
  const outer = { twClassName, style, testID };
  // A screen reader reads out a message that appears while the user types, without moving the focus.
  const spoken = severity ? ({ 'aria-live': 'polite' } as const) : undefined;
  if (!showIcon || !severity) {
    return <Text variant={TextVariant.BodySm} color={shown} {...spoken} {...outer} {...props} />;
  }
  return (
    <Box flexDirection={BoxFlexDirection.Row} alignItems={BoxAlignItems.Center} gap={1} {...spoken} {...outer}>
      <IconAlert severity={severity} size={IconSize.Sm} testID="help-text-icon" />
      <Text variant={TextVariant.BodySm} color={shown} style={{ flexShrink: 1 }} {...props} />
    </Box>
  );
}
