import type { ReactNode } from 'react';
import { Text } from '../Text/Text';
import type { TextProps } from '../Text/types';

/** Wraps a text child in a `Text` with `textProps`, and renders any other child unchanged. */
export function TextOrChildren({ children, textProps }: { children?: ReactNode; textProps?: Partial<TextProps> }) {
  return hasOnlyText(children) ? <Text {...textProps}>{children}</Text> : children;
}

/** Whether the children are strings and numbers only, as JSX produces for text with inserted values. */
export function hasOnlyText(children: ReactNode): boolean {
  if (Array.isArray(children)) return children.length > 0 && children.every(hasOnlyText);
  return typeof children === 'string' || typeof children === 'number';
}
