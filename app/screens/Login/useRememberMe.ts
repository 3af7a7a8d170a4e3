import { useEffect, useState } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setAllowLoginWithRememberMe } from '~/actions/security';
import { Authentication, AuthenticationType } from '~/core/Authentication';
import { SecureCredentialStore } from '~/core/SecureCredentialStore';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';

/**
 * Offers "remember me" again after a manual lock has ended it. Only for users who had turned it on in the settings,
 * where a warning explains it.
 */
export function useRememberMe() {
  const dispatch = useDispatch();
  const isAllowed = useSelector((state: RootState) => state.security.allowLoginWithRememberMe);
  const [isOffered, setIsOffered] = useState(false);
  const [isWanted, setIsWanted] = useState(isAllowed);

  useEffect(() => {
    SecureCredentialStore.wasRemembered().then(setIsOffered, (error) =>
      AppLogger.error(error, 'The phone did not tell how the password is kept'),
    );
  }, []);

  /** Never rejects, because the wallet is already open. */
  async function applyWish(password: string): Promise<void> {
    if (!isOffered) return;
    try {
      const { REMEMBER_ME, PASSWORD } = AuthenticationType;
      await Authentication.storePassword(password, isWanted ? REMEMBER_ME : PASSWORD);
      dispatch(setAllowLoginWithRememberMe(isWanted));
    } catch (error) {
      AppLogger.error(error, 'The way to unlock could not be changed');
    }
  }

  return { isOffered, isWanted: isOffered && isWanted, setIsWanted, applyWish };
}
