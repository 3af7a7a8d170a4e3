import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

/**
 * Clears a social login that was interrupted, since the app was killed before the phone had a wallet. The next attempt
 * logs in again. The state may not show that there was a login: its tokens are stored earlier, and separately.
 */
export function forgetUnfinishedLogin({ context }: Engine): void {
  const { KeyringController, SeedlessOnboardingController } = context;
  if (KeyringController.state.vault) return;
  SeedlessOnboardingController.clearState().catch((error) =>
    AppLogger.error(error, 'The tokens of an unfinished login could not be erased'),
  );
}
