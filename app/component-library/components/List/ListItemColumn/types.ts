import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

/** `Auto` is as wide as the content, `Fill` takes the remaining width. */
export const WidthType = { Auto: 'auto', Fill: 'fill' } as const;
export type WidthType = (typeof WidthType)[keyof typeof WidthType];

export type ListItemColumnProps = {
  children: ReactNode;
  widthType?: WidthType;
  style?: StyleProp<ViewStyle>;
};
