import { type ApiPlatformClient, type ApiUrls, createApiPlatformClient } from '@nembra/api-platform-client';
import type { FetchFunction } from '@nembra/controller-host';
import { getOptionalBearerToken } from '@nembra/profile-sync-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { appInfo } from '~/platform/app-info';
import { buildSettings } from '~/platform/build-settings';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';

export const API_URLS: ApiUrls = {
  ACCOUNTS: buildSettings.accountsUrl,
  PRICES: buildSettings.pricesUrl,
  TOKEN: buildSettings.tokensUrl,
};

/** With basic functionality off the wallet talks to nobody but the nodes. */
export const fetchFromOutsideService: FetchFunction = async (url, init) => {
  if (!selectBasicFunctionalityEnabled(ReduxService.store.getState()))
    throw new Error('Outside services are switched off');
  return fetch(url, init);
};

/** A client of the accounts, prices and token services with a cache of its own. */
export function createApiClient(): ApiPlatformClient {
  return createApiPlatformClient({
    clientProduct: 'nembra-mobile',
    clientVersion: appInfo.version,
    apiUrls: API_URLS,
    getBearerToken,
    fetchFunction: fetchFromOutsideService,
  });
}

/** The first sign-in makes a key, which the home must not wait for: until then the services are asked without a token. */
async function getBearerToken(): Promise<string | undefined> {
  const { AuthenticationController } = EngineHolder.context;
  return AuthenticationController.isSignedIn()
    ? getOptionalBearerToken(() => AuthenticationController.getBearerToken())
    : undefined;
}

/** For screens: `useQuery(apiClient.prices.getV3SpotPricesQueryOptions(assetIds))`. */
export const apiClient = createApiClient();
