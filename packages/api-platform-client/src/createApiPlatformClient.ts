import { QueryClient } from '@tanstack/query-core';
import { AccountsApiClient } from './AccountsApiClient';
import type { ApiPlatformClientOptions } from './BaseApiClient';
import { PricesApiClient } from './PricesApiClient';
import { TokenApiClient } from './TokenApiClient';

export type { ApiPlatformClientOptions, ApiUrls } from './BaseApiClient';

export type ApiPlatformClient = ReturnType<typeof createApiPlatformClient>;

export function createApiPlatformClient(options: ApiPlatformClientOptions) {
  // Without "always" a query waits for ever while the phone believes it is offline.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false, networkMode: 'always' } } });
  return {
    queryClient,
    accounts: new AccountsApiClient('accounts', options, queryClient),
    prices: new PricesApiClient('prices', options, queryClient),
    token: new TokenApiClient('token', options, queryClient),
    setCachedData(queryKey: readonly unknown[], data: unknown): void {
      queryClient.setQueryData(queryKey, data);
    },
  };
}
