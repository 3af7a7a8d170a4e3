import { maskOf, SensitiveTextLength } from '@nembra/design-system';
import { Text, type TextProps } from '../Text';

export { SensitiveTextLength };

type MaskableTextProps = TextProps & {
  /** Usually the user's privacy setting. */
  isHidden: boolean;
  /** The length of the mask, which is independent of the text's length. */
  length?: SensitiveTextLength;
};

/** A text that is masked while the user hides balances. */
export function MaskableText({ isHidden, length = SensitiveTextLength.Short, children, ...props }: MaskableTextProps) {
  return <Text {...props}>{isHidden ? maskOf(length) : children}</Text>;
}
