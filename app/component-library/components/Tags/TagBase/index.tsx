import {
  BoxRow,
  TagSeverity as DrawnSeverity,
  hasOnlyText,
  MAP_TAG_SEVERITY_BACKGROUND,
  useOneLine,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Text, type TextProps, TextVariant } from '../../Texts/Text';

export const TAGBASE_TESTID = 'tagbase';
export const TAGBASE_TEXT_TESTID = 'tagbase-text';
export const DEFAULT_TAGBASE_GAP = 4;

export const TagShape = { Pill: 'Pill', Rectangle: 'Rectangle' } as const;
export type TagShape = (typeof TagShape)[keyof typeof TagShape];

export const TagSeverity = {
  Default: 'Default',
  Neutral: 'Neutral',
  Success: 'Success',
  Info: 'Info',
  Danger: 'Danger',
  Warning: 'Warning',
} as const;
export type TagSeverity = (typeof TagSeverity)[keyof typeof TagSeverity];

const LOOK: Record<TagSeverity, { severity: DrawnSeverity; color: TextProps['color'] }> = {
  Default: { severity: DrawnSeverity.Neutral, color: 'Default' },
  Neutral: { severity: DrawnSeverity.Neutral, color: 'Alternative' },
  Success: { severity: DrawnSeverity.Success, color: 'Success' },
  Info: { severity: DrawnSeverity.Info, color: 'Info' },
  Danger: { severity: DrawnSeverity.Danger, color: 'Error' },
  Warning: { severity: DrawnSeverity.Warning, color: 'Warning' },
};

type TagBaseProps = {
  children: ReactNode;
  startAccessory?: ReactNode;
  endAccessory?: ReactNode;
  shape?: TagShape;
  severity?: TagSeverity;
  /** The space between the text and its accessories, in points. */
  gap?: number;
  textProps?: Partial<TextProps>;
  style?: StyleProp<ViewStyle>;
};

/** A label with an optional picture or icon. */
export function TagBase({
  children,
  shape = TagShape.Pill,
  severity = TagSeverity.Default,
  gap = DEFAULT_TAGBASE_GAP,
  textProps,
  style,
  ...accessories
}: TagBaseProps) {
  const look = LOOK[severity];
  const numberOfLines = useOneLine();
  return (
    <BoxRow
      {...accessories}
      backgroundColor={MAP_TAG_SEVERITY_BACKGROUND[look.severity]}
      twClassName={`self-start px-2 py-0.5 ${shape === TagShape.Pill ? 'rounded-full' : 'rounded-md'}`}
      style={[{ gap }, style]}
      testID={TAGBASE_TESTID}
    >
      {hasOnlyText(children) ? (
        <Text
          variant={TextVariant.BodySMMedium}
          color={look.color}
          numberOfLines={numberOfLines}
          testID={TAGBASE_TEXT_TESTID}
          {...textProps}
          style={[{ flexShrink: 1 }, textProps?.style]}
        >
          {children}
        </Text>
      ) : (
        children
      )}
    </BoxRow>
  );
}
