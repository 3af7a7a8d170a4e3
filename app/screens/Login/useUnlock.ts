/*
 * Runs each way of opening the wallet, by typed password, by the password stored on the phone or
 * by passkey, through one shared function, attempt. It blocks overlapping attempts, surrounds them
 * with performance traces, goes to the home screen on success and passes a failure to
 * handleUnlockError. That function sorts the failure in a fixed order into a message, an alert,
 * another screen or silence. A password is remembered as soon as it is known, because the handling
 * of a corrupt vault needs it after the failure.
 */
import type { AuthenticationResponse } from '@nembra/passkey-controller';
import { isLoginEndedError } from '@nembra/seedless-onboarding-controller';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import {
  Authentication,
  AuthenticationType,
  containsErrorMessage,
  getUnlockWalletErrorType,
  isAndroidKeychainBiometricLockout,
  isBiometricUnlockCancelledByUser,
  messageOf,
  SeedlessOnboardingControllerErrorType,
  UnlockWalletErrorType,
  useAuthentication,
} from '~/core/Authentication';
import { trackVaultCorruption } from '~/core/BackupVault';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import {
  cancelHomepageReadyTrace,
  endTrace,
  startHomepageReadyTrace,
  TraceName,
  TraceOperation,
  trace,
} from '~/util/trace';
import { checkVaultBackup } from './checkVaultBackup';
import { describeLostKeys } from './describeLostKeys';
import { getLoginInteractionEndData, getLoginPerformanceTags, markLoginInteractionCompleted } from './loginPerformance';
import { createRestoreWalletNavDetailsNested } from './recovery/navigationDetails';
import { isSocialError } from './social/describeSocialError';

const { PasswordRecentlyUpdated } = SeedlessOnboardingControllerErrorType;

type UnlockOptions = {
  locked: boolean;
  /** Runs after a typed password has opened the wallet, before the screen closes. Must not reject. */
  onTypedPasswordProven(password: string): Promise<void>;
  /** Called when the social login's backup or password prevents the unlock. By default a separate screen opens. */
  onSocialFailure?(failure: unknown): void;
};

/** Tries to open the wallet, one attempt at a time, and provides the message for a failed attempt. */
export function useUnlock({ locked, onTypedPasswordProven, onSocialFailure }: UnlockOptions) {
  const navigation = useNavigation<NavigationReference>();
  const { unlockWallet, getAuthType } = useAuthentication();
  const [disabled, setDisabled] = useState(false);
  const [error, setError] = useState<string>();
  // A second press may arrive before the screen is drawn again.
  const isRunning = useRef(false);

  // Measures the time until the user acts: attempt ends this trace when an unlock starts.
  useEffect(() => {
    trace({ name: TraceName.LoginUserInteraction, op: TraceOperation.Login, tags: getLoginPerformanceTags(locked) });
  }, [locked]);

  function unlockWithPassword(password: string): Promise<void> {
    return attempt(TraceName.AuthenticateUser, async (remember) => {
      // Must come before the unlock, or the backup of a corrupt vault could not be checked with
      // this password.
      remember(password);
      const outdatedCheck = await Authentication.askIsPasswordOutdated({ captureSentryError: true });
      await unlockWallet({ password, outdatedCheck });
      await onTypedPasswordProven(password);
      // Asked last, because onTypedPasswordProven may have stored the password behind biometrics
      // again, and then there is no loss to report.
      if (outdatedCheck.isOutdated) await tellOfLostBiometrics();
    });
  }

  /** Returns the password that the phone released, if it has opened the wallet. */
  async function unlockWithStoredPassword(): Promise<string | undefined> {
    let released: string | undefined;
    await attempt(TraceName.LoginBiometricAuthentication, (remember) => {
      const onPasswordReleased = (password: string) => {
        released = password;
        remember(password);
      };
      return unlockWallet({ onPasswordReleased });
    });
    // attempt does not pass on a failed unlock, so the wallet's state decides. The phone can
    // release a password that then fails to open the wallet.
    return EngineHolder.isUnlocked ? released : undefined;
  }

  function unlockWithPasskey(answer: AuthenticationResponse): Promise<void> {
    const refusal = strings('login.passkey_failed');
    return attempt(TraceName.AuthenticateUser, () => Authentication.unlockWithPasskey(answer), refusal);
  }

  async function attempt(
    name: TraceName,
    unlock: (remember: (password: string) => void) => Promise<void>,
    refusal = strings('login.invalid_password'),
  ) {
    // The ref changes at once, while disabled takes effect only with the next render. A call that
    // arrives meanwhile is dropped, and its promise resolves without an unlock.
    if (isRunning.current) return;
    isRunning.current = true;
    setDisabled(true);
    setError(undefined);
    const tags = getLoginPerformanceTags(locked);
    const traceToken = startHomepageReadyTrace({ source: 'unlock', appStartType: tags.app_start_type });
    endTrace({ name: TraceName.LoginUserInteraction, data: getLoginInteractionEndData() });
    markLoginInteractionCompleted();

    let triedPassword = '';
    const remember = (password: string) => {
      triedPassword = password;
    };
    try {
      await trace({ name, op: TraceOperation.Login, tags }, () => unlock(remember));
      // The user may have left the app meanwhile, and the wallet may be locked again.
      if (EngineHolder.isUnlocked) navigation.reset({ routes: [{ name: RouteNames.ONBOARDING.HOME_NAV }] });
    } catch (failure) {
      // The token ties the cancellation to the trace that this attempt started.
      cancelHomepageReadyTrace({ reason: 'unlock_failed', traceToken });
      // Awaited, so the screen stays disabled until a backup check or the search for an
      // explanation has finished.
      await handleUnlockError(failure, triedPassword, refusal);
    } finally {
      isRunning.current = false;
      setDisabled(false);
    }
  }

  // Social and passkey failures are recognised before the general error types. A refused password,
  // a cancelled biometric prompt and a biometric lockout return before the log entry at the end,
  // because they belong to ordinary use.
  async function handleUnlockError(failure: unknown, password: string, refusal: string): Promise<void> {
    if (isSocialError(failure)) {
      AppLogger.error(failure, 'Failed to unlock');
      if (onSocialFailure) return onSocialFailure(failure);
      // Rehydrate chooses its description by the flag. An ended login gives false and passes its
      // failure on; a recently replaced password gives true and no failure; another backup error
      // gives true together with the failure.
      const params = {
        isSeedlessPasswordOutdated: !isLoginEndedError(failure),
        // The next screen already explains this error.
        failure: containsErrorMessage(failure, PasswordRecentlyUpdated) ? undefined : failure,
      };
      return navigation.dispatch(StackActions.replace(RouteNames.ONBOARDING.REHYDRATE, params));
    }
    // Object() allows the name to be read even when null or undefined was thrown.
    if (Object(failure).name === 'PasskeyControllerError') {
      AppLogger.error(failure, 'Failed to unlock');
      return setError(refusal);
    }
    const type = getUnlockWalletErrorType(failure);
    if (type === UnlockWalletErrorType.INVALID_PASSWORD) return tellOfRefusal(refusal);
    if (isBiometricUnlockCancelledByUser(failure)) return;
    if (isAndroidKeychainBiometricLockout(failure)) return setError(strings('login.biometric_too_many_attempts'));

    if (type === UnlockWalletErrorType.PASSWORD_NOT_SET) {
      showAlert({ title: strings('login.security_alert_title'), message: strings('login.security_alert_desc') });
    } else if (type === UnlockWalletErrorType.VAULT_CORRUPTION) {
      await handleVaultCorruption(failure, password, refusal);
    } else {
      setError(messageOf(failure));
    }
    AppLogger.error(failure, 'Failed to unlock');
  }

  async function tellOfRefusal(refusal: string): Promise<void> {
    // An explanation from describeLostKeys comes first; the refusal is shown when that yields null
    // or undefined.
    setError((await describeLostKeys()) ?? refusal);
  }

  async function handleVaultCorruption(failure: unknown, password: string, refusal: string): Promise<void> {
    trackVaultCorruption(messageOf(failure), {
      error_type: Object(failure).code === 'invalid-json' ? 'json_parse_error' : 'vault_error',
      context: 'login_authentication',
      oauth_login: false,
    });
    // If the backup does not pass the check with this password, the attempt counts as refused and
    // the screen stays. Otherwise the login is replaced, so going back does not return to it.
    if (!(await checkVaultBackup(password))) return tellOfRefusal(refusal);
    const restore = createRestoreWalletNavDetailsNested({ previousScreen: RouteNames.ONBOARDING.LOGIN });
    navigation.dispatch(StackActions.replace(...restore));
  }

  async function tellOfLostBiometrics(): Promise<void> {
    const { currentAuthType, availableBiometryType } = await getAuthType();
    // There is a loss to report only if the phone has biometrics but the wallet now opens by
    // password alone.
    if (currentAuthType !== AuthenticationType.PASSWORD || !availableBiometryType) return;
    showAlert({
      title: strings('login.biometric_authentication_cancelled_title'),
      message: strings('login.biometric_authentication_cancelled_description'),
      buttons: [{ text: strings('login.biometric_authentication_cancelled_button') }],
    });
  }

  return {
    disabled,
    error,
    clearError: () => setError(undefined),
    unlockWithPassword,
    unlockWithStoredPassword,
    unlockWithPasskey,
  };
}
