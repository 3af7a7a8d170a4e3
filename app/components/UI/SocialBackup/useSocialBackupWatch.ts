import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { Authentication } from '~/core/Authentication';
import { selectSeedlessOnboardingLoginFlow } from '~/selectors/seedlessOnboardingController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { whenIdle } from '~/util/whenIdle';

const selectIsSocialWalletOpen = (state: RootState) =>
  state.user.userLoggedIn && selectSeedlessOnboardingLoginFlow(state);

const selectIsInFront = (state: RootState) => state.engine.backgroundState.ClientController?.isUiOpen !== false;

/** Keeps the backup of an open wallet in order, and tells when another phone has changed its password. */
export function useSocialBackupWatch(): void {
  const isOpen = useSelector(selectIsSocialWalletOpen);
  const isInFront = useSelector(selectIsInFront);

  useEffect(() => {
    if (isOpen) whenIdle(() => void Authentication.runSeedlessOnboardingMigrations());
  }, [isOpen]);

  useEffect(() => {
    Authentication.checkAndShowSeedlessPasswordOutdatedModal(isOpen && isInFront).catch((error) =>
      AppLogger.error(error, 'Nobody could be told of a changed password'),
    );
  }, [isOpen, isInFront]);
}
