import type { ReactNode } from 'react';
import { Text } from '../Text/Text';
import type { TextProps } from '../Text/types';

/** A text child in a `Text` with `textProps`, any other child as it is. */
export function TextOrChildren({ children, textProps }: { children?: ReactNode; textProps?: Partial<TextProps> }) {
  return hasOnlyText(children) ? <Text {...textProps}>{children}</Text> : children;
}

/** Texts, numbers and what JSX makes of a text with values in it. */
export function hasOnlyText(children: ReactNode): boolean {
  if (Array.isArray(children)) return children.length > 0 && children.every(hasOnlyText);
  return typeof children === 'string' || typeof children === 'number';
}
