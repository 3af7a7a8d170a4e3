import { AppLogger } from '~/util/logger';
import type { Engine } from '../Engine';

/**
 * A phone with the vault of a social backup but without keyrings was left by an app that was ended while it made a wallet.
 * That wallet is in the backup; here nothing may keep the phone from another one.
 */
export function forgetUnfinishedLogin({ context }: Engine): void {
  const { KeyringController, SeedlessOnboardingController } = context;
  if (KeyringController.state.vault || !SeedlessOnboardingController.state.vault) return;
  SeedlessOnboardingController.clearState().catch((error) =>
    AppLogger.error(error, 'The tokens of an unfinished login could not be erased'),
  );
}
