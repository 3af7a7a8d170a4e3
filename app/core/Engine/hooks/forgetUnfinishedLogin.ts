import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

/**
 * Clears an interrupted social login. A backup vault without keyrings means that the app was killed while it created a
 * wallet. That wallet is in the backup, and the phone must be free for another one.
 */
export function forgetUnfinishedLogin({ context }: Engine): void {
  const { KeyringController, SeedlessOnboardingController } = context;
  if (KeyringController.state.vault || !SeedlessOnboardingController.state.vault) return;
  SeedlessOnboardingController.clearState().catch((error) =>
    AppLogger.error(error, 'The tokens of an unfinished login could not be erased'),
  );
}
