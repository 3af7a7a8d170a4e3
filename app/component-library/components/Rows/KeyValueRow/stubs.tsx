import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Text, type TextProps, TextVariant } from '../../Texts/Text';
import { KeyValueRowSectionAlignments } from './types';

export const LABEL_TEST_ID = 'label';
export const DEFAULT_LABEL_TEXT_VARIANT = TextVariant.BodyMD;

const ROOT = { flexDirection: 'row', alignItems: 'center', gap: 16, minHeight: 48 } as const;

export function KeyValueRowRoot({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return <View style={[ROOT, style]}>{children}</View>;
}

/** One section of a row. All sections have the same width. */
export function KeyValueSection({
  children,
  align = KeyValueRowSectionAlignments.LEFT,
}: {
  children: ReactNode;
  align?: KeyValueRowSectionAlignments;
}) {
  return <View style={{ flex: 1, alignItems: align }}>{children}</View>;
}

export function Label({ variant = DEFAULT_LABEL_TEXT_VARIANT, style, ...props }: TextProps) {
  return <Text testID={LABEL_TEST_ID} variant={variant} {...props} style={[{ flexShrink: 1 }, style]} />;
}

/** The parts of a row, for custom layouts. */
export const KeyValueRowStubs = { Root: KeyValueRowRoot, Section: KeyValueSection, Label };
