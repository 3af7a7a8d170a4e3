import { GenericProviderSDK } from './GenericProviderSDK';
import type { Logger } from './Logger';
import type { OnRampSdk } from './OnRampSdk';

/** Returns the object that formats a provider's quotes: a registered one, or the generic one. */
export class ProviderList {
  readonly providers = new Map<string, GenericProviderSDK>();

  constructor(
    readonly onRampSdk: OnRampSdk,
    readonly logger: Logger,
  ) {}

  register(provider: GenericProviderSDK): void {
    this.providers.set(provider.getId(), provider);
  }

  get(providerId: string): GenericProviderSDK {
    return this.providers.get(providerId) ?? new GenericProviderSDK(this.onRampSdk, providerId, this.logger);
  }
}
