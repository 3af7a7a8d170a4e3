import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { Text, type TextProps } from '../Text';

export { SensitiveTextLength };

type MaskableTextProps = TextProps & {
  /** As a rule the user's choice to hide balances. */
  isHidden: boolean;
  /** How long the mask is; it does not tell how long the text is. */
  length?: SensitiveTextLength;
};

/** A text that is masked while the user hides balances. */
export function MaskableText({ isHidden, length = SensitiveTextLength.Short, children, ...props }: MaskableTextProps) {
  return <Text {...props}>{isHidden ? maskOf(length) : children}</Text>;
}
