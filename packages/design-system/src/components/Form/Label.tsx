import { Text } from '../Text/Text';
import { type TextProps, TextVariant } from '../Text/types';

/** Names a field. */
export function Label(props: TextProps) {
  return <Text variant={TextVariant.BodyMd} {...props} />;
}
