import { ButtonIcon, IconColor } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export type PasswordVisibilityToggleProps = { isVisible: boolean; onToggle: () => void; testID?: string };

export function PasswordVisibilityToggle({ isVisible, onToggle, testID }: PasswordVisibilityToggleProps) {
  return (
    <ButtonIcon
      iconName={isVisible ? 'Eye' : 'EyeSlash'}
      iconProps={{ color: IconColor.IconAlternative }}
      accessibilityLabel={strings(isVisible ? 'login.hide_password' : 'login.show_password')}
      onPress={onToggle}
      testID={testID}
    />
  );
}
