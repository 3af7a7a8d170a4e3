import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import type { ShellOptions } from './AssetShell';

export type TokenDetectionControllerOptions = ShellOptions<'TokenDetectionController'> & {
  useTokenDetection(): boolean;
  useExternalServices(): boolean;
  /** Told whenever tokens have appeared by themselves. */
  trackKestlyticsEvent(): void;
};

export class TokenDetectionController {
  readonly name = 'TokenDetectionController';
  readonly #options: TokenDetectionControllerOptions;

  constructor(options: TokenDetectionControllerOptions) {
    this.#options = options;
    options.messenger.subscribe('AssetsController:assetsDetected', () => {
      if (!options.isDeprecated()) options.trackKestlyticsEvent();
    });
  }

  /** For the selected accounts; on all enabled chains when none are named. */
  async detectTokens({ chainIds }: { chainIds?: readonly Hex[] } = {}): Promise<void> {
    const { messenger, useTokenDetection: isDetectionOn, useExternalServices: areServicesOn } = this.#options;
    if (!isDetectionOn() || !areServicesOn()) return;
    const accounts = messenger.call('AccountTreeController:getAccountsFromSelectedAccountGroup');
    await messenger.call('AssetsController:getAssets', accounts, {
      chainIds: chainIds?.map(toEvmCaipChainId),
      dataTypes: ['balance', 'metadata'],
      forceUpdate: true,
      withDetection: true,
    });
  }

  destroy(): void {
    this.#options.messenger.unsubscribeAll();
  }
}
