import { withTimeLimit } from '@nembra/controller-host';
import type { MoxelControllerState } from '@nembra/moxel-utils';
import { NotReadyError } from '@nembra/multichain-account-service';
import type { MoxelAccountServiceMessenger } from './types';

export type MoxelPlatformWatcherConfig = {
  /** Resolves once the user has a wallet. It may stay pending for ever. */
  ensureOnboardingComplete(): Promise<void>;
};

/** How long to wait for the platform, which the controller prepares once the user has a wallet. */
const PATIENCE_MS = 5_000;

/** Waits until Moxels can be asked for accounts. */
export class MoxelPlatformWatcher {
  readonly #messenger: MoxelAccountServiceMessenger;
  readonly #config: MoxelPlatformWatcherConfig;

  constructor(messenger: MoxelAccountServiceMessenger, config: MoxelPlatformWatcherConfig) {
    this.#messenger = messenger;
    this.#config = config;
  }

  async ensureCanUsePlatform(): Promise<void> {
    await this.#config.ensureOnboardingComplete();
    if (this.#messenger.call('MoxelController:getState').isReady) return;
    const ready = new Promise<void>((resolve) => {
      const isReady = (state: MoxelControllerState) => state.isReady;
      this.#messenger.subscribeOnceIf('MoxelController:stateChange', () => resolve(), isReady);
    });
    await withTimeLimit(ready, PATIENCE_MS, () => {
      throw new NotReadyError('The Moxels platform is off.');
    });
  }
}
