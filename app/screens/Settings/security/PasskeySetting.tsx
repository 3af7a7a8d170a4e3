/*
 * Offers a switch for the passkey, with its position taken from the enrolment state in the store.
 * Moving it opens a password sheet, and the confirmed password goes to the function that enrols or
 * removes the passkey. The switch turns when the store reports the new state, not when it is
 * pressed.
 */
import { toast } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { PasswordSheet } from '~/components/UI/PasswordInput';
import { arePasskeysSupported, enrollPasskey, removePasskey } from '~/core/Passkeys';
import { strings } from '~/locales/i18n';
import { selectIsPasskeyEnrolled } from '~/selectors/passkeyController';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import { SecurityOptionToggle } from '../controls/Setting';
import { useShowOverlay } from '../controls/SettingsPage';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';

/** Adds or removes the passkey that can replace the password. Not available for a wallet with a social login. */
export function PasskeySetting() {
  const show = useShowOverlay();
  const isEnrolled = useSelector(selectIsPasskeyEnrolled);
  const isSocialLogin = useSelector(selectSeedlessOnboardingLoginFlow);
  // An enrolled passkey keeps the row visible, even with a social login or on a device without
  // support, because the row is also the way to remove it.
  if (!isEnrolled && (isSocialLogin || !arePasskeysSupported())) return null;

  async function change(isWanted: boolean, password: string): Promise<void> {
    if (!isWanted) return removePasskey(password);
    // A false result is not a failure for the sheet: the promise still resolves, and a toast says
    // that no passkey was added. A rejection passes through to the sheet instead.
    if (!(await enrollPasskey(password))) toast({ title: strings('app_settings.passkey.not_added') });
  }

  const ask = (isWanted: boolean) =>
    show((close) => (
      <PasswordSheet
        title={strings('app_settings.passkey.title')}
        description={strings(isWanted ? 'app_settings.passkey.add' : 'app_settings.passkey.remove')}
        confirmLabel={strings(isWanted ? 'app_settings.turn_on' : 'app_settings.turn_off')}
        onConfirm={(password) => change(isWanted, password)}
        failureText={strings('app_settings.change_failed')}
        onClose={close}
        inputTestID={ids.PASSKEY_PASSWORD_INPUT}
        buttonTestID={ids.PASSKEY_CONFIRM_BUTTON}
      />
    ));

  return (
    <SecurityOptionToggle
      testID={ids.PASSKEY_SECTION}
      switchTestID={ids.PASSKEY_TOGGLE}
      title={strings('app_settings.passkey.title')}
      description={strings('app_settings.passkey.description')}
      value={isEnrolled}
      onOptionUpdated={ask}
    />
  );
}
