import { type Hex, toEvmCaipChainId } from '@nembra/primitives';
import type { ShellOptions } from './AssetShell';

export type TokenDetectionControllerOptions = ShellOptions<'TokenDetectionController'> & {
  useTokenDetection(): boolean;
  useExternalServices(): boolean;
  /** Called when new tokens were detected. */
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

  /** Detects new tokens of the selected accounts on the given chains, or on all enabled ones. */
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
