import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Authentication } from '~/core/Authentication';
import { appState } from '~/platform/app-state';
import {
  selectIsSeedlessPasswordOutdated,
  selectSeedlessOnboardingLoginFlow,
} from '~/selectors/seedlessOnboardingController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';

const selectIsSocialWalletOpen = (state: RootState) =>
  state.user.userLoggedIn && selectSeedlessOnboardingLoginFlow(state);

/**
 * Keeps the backup of an unlocked wallet up to date, and notifies the user when another phone has changed the password.
 */
export function useSocialBackupWatch(): void {
  const isOpen = useSelector(selectIsSocialWalletOpen);
  const isOutdated = useSelector(selectIsSeedlessPasswordOutdated);

  useEffect(() => {
    if (!isOpen) return;
    whenIdle(() => void Authentication.runSeedlessOnboardingMigrations());
    return appState.subscribe((phase) => {
      if (phase !== 'active') return;
      void Authentication.checkIsSeedlessPasswordOutdated({ skipCache: false, captureSentryError: true });
    });
  }, [isOpen]);

  // The answer may come after the unlock, which waits for it only a few seconds.
  useEffect(() => {
    if (!isOpen) return;
    Authentication.checkAndShowSeedlessPasswordOutdatedModal(isOutdated).catch((error) =>
      AppLogger.error(error, 'Nobody could be told of a changed password'),
    );
  }, [isOpen, isOutdated]);
}
