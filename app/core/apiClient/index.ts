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

/** With basic functionality off, the wallet contacts only the nodes. */
export const fetchFromOutsideService: FetchFunction = async (url, init) => {
  if (!selectBasicFunctionalityEnabled(ReduxService.store.getState()))
    throw new Error('Outside services are switched off');
  return fetch(url, init);
};

/** Creates a client of the accounts, prices and token services, with its own cache. */
export function createApiClient(): ApiPlatformClient {
  return createApiPlatformClient({
    clientProduct: 'nembra-mobile',
    clientVersion: appInfo.version,
    apiUrls: API_URLS,
    getBearerToken,
    fetchFunction: fetchFromOutsideService,
  });
}

/**
 * The first sign-in creates a key, and the home screen must not wait for it. Until then, the services are called
 * without a token.
 */
async function getBearerToken(): Promise<string | undefined> {
  const { AuthenticationController } = EngineHolder.context;
  return AuthenticationController.isSignedIn()
    ? getOptionalBearerToken(() => AuthenticationController.getBearerToken())
    : undefined;
}

/** For screens: `useQuery(apiClient.prices.getV3SpotPricesQueryOptions(assetIds))`. */
export const apiClient = createApiClient();
