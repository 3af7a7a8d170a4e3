/*
 * Draws one small icon button that passes presses to its parent; the label is for screen readers
 * and isn't drawn.
 */
import { ButtonIcon, ButtonIconSize } from '@nembra/design-system';

/** An edit icon next to a value. */
export function EditButton({ label, onPress, testID }: { label: string; onPress: () => void; testID?: string }) {
  return (
    <ButtonIcon
      iconName="Edit"
      size={ButtonIconSize.Sm}
      iconProps={{ color: 'primary-default' }}
      accessibilityLabel={label}
      onPress={onPress}
      twClassName="-mr-2"
      testID={testID}
    />
  );
}
