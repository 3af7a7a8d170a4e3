/*
 * Shows a switch whose position comes from the current authentication type, asked from
 * Authentication when the component mounts and after each change of the capabilities. Moving the
 * switch stores nothing yet: it opens a password sheet, and the confirmed password is then stored
 * again under the type that fits the new position. After that the type is read once more, so the
 * switch follows the answer and not the wish.
 */
import { useCallback, useEffect, useState } from 'react';
import { PasswordSheet } from '~/components/UI/PasswordInput';
import { Authentication, AuthenticationType, isOsAuthType } from '~/core/Authentication';
import { useAuthCapabilities } from '~/hooks/useAuthCapabilities';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import { SecurityOptionToggle } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Turns biometric or passcode unlock on or off. Hidden on a phone that has neither. */
export function LoginOptionsSwitch() {
  const show = useShowOverlay();
  const { capabilities } = useAuthCapabilities();
  // Undefined until the first successful read; a failed read is logged and leaves the former
  // value.
  const [isOn, setIsOn] = useState<boolean>();
  // The stored choice is not enough: the phone may have deleted the password since.
  const refresh = useCallback(async () => {
    try {
      setIsOn(isOsAuthType((await Authentication.getType()).currentAuthType));
    } catch (error) {
      AppLogger.error(error, 'The phone did not tell how the wallet opens');
    }
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the login options are new objects after every change of the settings.
  useEffect(() => void refresh(), [refresh, capabilities]);

  const type = capabilities?.osAuthType;
  // Without this wait the switch could first appear off and then jump.
  if (!type || isOn === undefined) return null;

  const kind = type === AuthenticationType.PASSCODE ? 'passcode' : 'biometrics';
  const title = strings(`app_settings.device_security.${kind}_title`);
  const ask = (isWanted: boolean) =>
    show((close) => (
      <PasswordSheet
        title={title}
        description={strings(
          isWanted ? 'app_settings.device_security.turn_on' : 'app_settings.device_security.turn_off',
        )}
        confirmLabel={strings(isWanted ? 'app_settings.turn_on' : 'app_settings.turn_off')}
        onConfirm={async (typed) => {
          // Comes first, so that a rejected password stores nothing.
          const { password } = await Authentication.reauthenticate(typed);
          // Turning off stores the password too, under the PASSWORD type. A failed store also
          // refreshes the switch, and its rejection still reaches the sheet.
          await Authentication.storePassword(password, isWanted ? type : AuthenticationType.PASSWORD).finally(refresh);
        }}
        failureText={strings('app_settings.change_failed')}
        onClose={close}
        inputTestID={ids.LOGIN_OPTIONS_PASSWORD_INPUT}
        buttonTestID={ids.LOGIN_OPTIONS_CONFIRM_BUTTON}
      />
    ));

  return (
    <SecurityOptionToggle
      switchTestID={ids.DEVICE_SECURITY_TOGGLE}
      title={title}
      description={strings('app_settings.device_security.description')}
      value={isOn}
      onOptionUpdated={ask}
    />
  );
}
