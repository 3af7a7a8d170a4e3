import { BaseDataService, type FetchFunction } from '@nembra/controller-host';
import { CaipChainIdSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import type { ConfigRegistryApiServiceMessenger, RegistryNetworkConfig } from './types';

const flag = v.optional(v.boolean());
const RegistrySchema = v.object({
  data: v.object({
    networks: usableEntries(
      v.object({
        chainId: CaipChainIdSchema,
        config: v.object({
          isFeatured: flag,
          isTestnet: flag,
          isActive: flag,
          isDeprecated: flag,
          isDefault: flag,
        }),
      }),
    ),
  }),
});

export type ConfigRegistryApiServiceOptions = {
  messenger: ConfigRegistryApiServiceMessenger;
  fetch: FetchFunction;
  url: string;
};

/** Fetches the back end's catalogue of networks. */
export class ConfigRegistryApiService extends BaseDataService<
  'ConfigRegistryApiService',
  ConfigRegistryApiServiceMessenger
> {
  readonly #url: string;

  constructor({ messenger, fetch, url }: ConfigRegistryApiServiceOptions) {
    super({ name: 'ConfigRegistryApiService', messenger, fetchFunction: fetch });
    this.#url = url;
    messenger.registerMethodActionHandlers(this, ['fetchConfig']);
  }

  fetchConfig(): Promise<RegistryNetworkConfig[]> {
    return this.fetchQuery({
      queryKey: ['ConfigRegistryApiService:fetchConfig'],
      queryFn: async () => v.parse(RegistrySchema, await this.getJson(`${this.#url}/networks`)).data.networks,
    });
  }
}
