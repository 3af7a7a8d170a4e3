import { ButtonIcon, ButtonIconSize } from '@nembra/design-system';

/** The pencil after a figure that can be changed. */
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
