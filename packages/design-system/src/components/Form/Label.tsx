/*
 * Draws its text in the `BodyMd` variant unless the caller passes another.
 */
import { Text } from '../Text/Text';
import { type TextProps, TextVariant } from '../Text/types';

export function Label(props: TextProps) {
  return <Text variant={TextVariant.BodyMd} {...props} />;
}
