import type { PerpsDebugLogger } from '../types/platform';
import type { PerpsProvider } from '../types/provider';
import type { PerpsProviderId } from '../types/records';

type Options = {
  providers: ReadonlyMap<PerpsProviderId, PerpsProvider>;
  defaultProvider: PerpsProviderId;
  debugLogger: PerpsDebugLogger;
};

/** Picks the provider for operations that only one provider can do. */
export class ProviderRouter {
  readonly #options: Options;

  constructor(options: Options) {
    this.#options = options;
  }

  /** Returns the requested provider, or the default one when it is not registered. */
  route(requested?: PerpsProviderId): { providerId: PerpsProviderId; provider: PerpsProvider } {
    const { providers, defaultProvider, debugLogger } = this.#options;
    const named = requested && providers.get(requested);
    if (named) return { providerId: requested, provider: named };
    if (requested) {
      debugLogger.log(`[AggregatedPerpsProvider] Provider '${requested}' not found, using default`);
    }
    const provider = providers.get(defaultProvider);
    if (!provider) throw new Error(`There is no provider '${defaultProvider}'`);
    return { providerId: defaultProvider, provider };
  }
}
