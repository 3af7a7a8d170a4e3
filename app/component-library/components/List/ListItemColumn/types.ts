import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** As wide as the content, or as what the other columns leave. */
export const WidthType = { Auto: 'auto', Fill: 'fill' } as const;
export type WidthType = (typeof WidthType)[keyof typeof WidthType];

export type ListItemColumnProps = {
  children: ReactNode;
  widthType?: WidthType;
  style?: StyleProp<ViewStyle>;
};
