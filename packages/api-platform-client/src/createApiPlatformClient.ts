import { QueryClient } from '@tanstack/query-core';
import { AccountsApiClient } from './AccountsApiClient';
import type { ApiPlatformClientOptions } from './BaseApiClient';
import { PricesApiClient } from './PricesApiClient';
import { TokenApiClient } from './TokenApiClient';

export type { ApiPlatformClientOptions, ApiUrls } from './BaseApiClient';

export type ApiPlatformClient = ReturnType<typeof createApiPlatformClient>;

export function createApiPlatformClient(options: ApiPlatformClientOptions) {
  // Without "always" a query waits forever while the phone reports that it is offline.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false, networkMode: 'always' } } });
  // Create the clients on first use, because each loads its schemas.
  let accounts: AccountsApiClient | undefined;
  let prices: PricesApiClient | undefined;
  let token: TokenApiClient | undefined;
  return {
    queryClient,
    get accounts() {
      accounts ??= new AccountsApiClient('accounts', options, queryClient);
      return accounts;
    },
    get prices() {
      prices ??= new PricesApiClient('prices', options, queryClient);
      return prices;
    },
    get token() {
      token ??= new TokenApiClient('token', options, queryClient);
      return token;
    },
    setCachedData(queryKey: readonly unknown[], data: unknown): void {
      queryClient.setQueryData(queryKey, data);
    },
  };
}
