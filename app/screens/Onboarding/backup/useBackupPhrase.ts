/*
 * Supplies the backup screen with the phrase, or with what it needs to ask for the password. A
 * phrase that was handed over is used directly; otherwise reauthentication is tried on mount, and
 * the password form serves as the fallback. The result is a union told apart by `view`.
 */
import { useEffect, useState } from 'react';
import { getPasswordWarning } from '~/components/UI/PasswordInput';
import { CONFIRM_PASSWORD, SEED_PHRASE } from '~/constants/onboarding';
import { Authentication, containsErrorMessage, ReauthenticateErrorType } from '~/core/Authentication';
import { AppLogger } from '~/util/logger';
import { useHandedOverSecret } from '~/util/secretHandover';

/**
 * The recovery phrase: handed over by the previous screen, or read after the phone's biometrics or the password were
 * accepted.
 */
export function useBackupPhrase(seedPhraseKey: string | undefined) {
  const handedOver = useHandedOverSecret(seedPhraseKey);
  const [phrase, setPhrase] = useState(handedOver);
  // False while the first attempt or a password check is running, which makes `confirmPassword`
  // ignore further calls.
  const [isReady, setIsReady] = useState(handedOver !== undefined);
  const [warning, setWarning] = useState('');

  useEffect(() => {
    if (handedOver !== undefined) return;
    // Keeps a late result from being applied after the screen is gone.
    let isMounted = true;
    readPhraseForOwner().then((released) => {
      if (!isMounted) return;
      setPhrase(released);
      setIsReady(true);
    });
    return () => {
      isMounted = false;
    };
  }, [handedOver]);

  async function confirmPassword(password: string): Promise<void> {
    if (!isReady) return;
    setIsReady(false);
    // A rejection becomes a warning here, so the next line still runs and the user can try again.
    await Authentication.revealSRP(password).then(setPhrase, (error) => setWarning(getPasswordWarning(error)));
    setIsReady(true);
  }

  return phrase === undefined
    ? ({ view: CONFIRM_PASSWORD, isReady, warning, clearWarning: () => setWarning(''), confirmPassword } as const)
    : ({ view: SEED_PHRASE, phrase } as const);
}

async function readPhraseForOwner(): Promise<string | undefined> {
  try {
    const { password } = await Authentication.reauthenticate();
    // Without `await`, a rejection would bypass this `catch`.
    return await Authentication.revealSRP(password);
  } catch (error) {
    // The original error is not logged, because it may contain secrets.
    if (!containsErrorMessage(error, ReauthenticateErrorType.PASSWORD_NOT_SET_WITH_BIOMETRICS)) {
      AppLogger.error(new Error('Error trying to recover SRP from keyring-controller'));
    }
    return undefined;
  }
}
