import { Tag } from '@nembra/design-system';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** A label on a neutral background. */
export function SimpleTag(props: { children: ReactNode; style?: StyleProp<ViewStyle> }) {
  return <Tag {...props} />;
}
