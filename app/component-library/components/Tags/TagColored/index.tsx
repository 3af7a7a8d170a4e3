import { Tag, TagSeverity, useOneLine } from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Text, type TextProps, TextVariant } from '../../Texts/Text';

export const TAGCOLORED_TESTID = 'tagcolored';
export const TAGCOLORED_TEXT_TESTID = 'tagcolored-text';

export const TagColor = {
  Default: 'Default',
  Success: 'Success',
  Info: 'Info',
  Danger: 'Danger',
  Warning: 'Warning',
} as const;
export type TagColor = (typeof TagColor)[keyof typeof TagColor];

const LOOK: Record<TagColor, { severity: TagSeverity; color: TextProps['color'] }> = {
  Default: { severity: TagSeverity.Neutral, color: 'Alternative' },
  Success: { severity: TagSeverity.Success, color: 'Success' },
  Info: { severity: TagSeverity.Info, color: 'Info' },
  Danger: { severity: TagSeverity.Danger, color: 'Error' },
  Warning: { severity: TagSeverity.Warning, color: 'Warning' },
};

type TagColoredProps = {
  children: ReactNode;
  color?: TagColor;
  labelProps?: Partial<TextProps>;
  style?: StyleProp<ViewStyle>;
};

export function TagColored({ children, color = TagColor.Default, labelProps, style }: TagColoredProps) {
  const look = LOOK[color] ?? LOOK.Default;
  const numberOfLines = useOneLine();
  return (
    <Tag severity={look.severity} style={style} testID={TAGCOLORED_TESTID}>
      <Text
        variant={TextVariant.BodyXSMedium}
        color={look.color}
        numberOfLines={numberOfLines}
        testID={TAGCOLORED_TEXT_TESTID}
        {...labelProps}
      >
        {children}
      </Text>
    </Tag>
  );
}
