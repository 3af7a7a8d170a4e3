import { TextButton } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useDeviceAuthentication } from '../useDeviceAuthentication';

/** Leads from a screen of the open wallet to a new password. Hidden if only the old password could prove the owner. */
export function ForgotPasswordButton() {
  const { navigate } = useNavigation<NavigationReference>();
  const { way } = useDeviceAuthentication();
  if (!way?.isSetUp) return null;
  return (
    <TextButton
      twClassName="mt-3 self-start"
      onPress={() => navigate(RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.CHANGE_PASSWORD })}
    >
      {strings('login.forgot_password')}
    </TextButton>
  );
}
