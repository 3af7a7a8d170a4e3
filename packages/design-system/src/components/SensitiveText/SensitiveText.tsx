import { memo } from 'react';
import { Text } from '../Text/Text';
import type { TextProps } from '../Text/types';
import { maskOf, SensitiveTextLength } from './maskOf';

export type SensitiveTextProps = TextProps & { isHidden?: boolean; length?: SensitiveTextLength };

/** A text that is masked when the user hides balances. */
export const SensitiveText = memo(function SensitiveText({
  isHidden,
  length = SensitiveTextLength.Short,
  children,
  ...props
}: SensitiveTextProps) {
  return <Text {...props}>{isHidden ? maskOf(length) : children}</Text>;
});
