import type { Hex } from '@nembra/primitives';
import { VigiloClient, type VigiloNetworkFeature } from '@nembra/vigilo-api-service';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { isBasicFunctionalityOn } from '~/util/remoteFeatureFlag';

type GetBearerToken = () => Promise<string | undefined>;

let getToken: GetBearerToken | undefined;
let client: VigiloClient | undefined;

/** Sets the source of the access tokens for requests to the relay. */
export function setVigiloApiAuth(getBearerToken: GetBearerToken): void {
  getToken = getBearerToken;
}

/** The relay client for the app's own payments. */
export function getVigiloClient(): VigiloClient {
  client ??= new VigiloClient({
    baseUrlTemplate: buildSettings.vigiloUrlForm,
    clientId: 'mobile',
    fetch: (...args) => fetch(...args),
    getBearerToken: async () => getToken?.(),
  });
  return client;
}

/** Whether the relay accepts several transactions of an account as one bundle. */
export const isSendBundleSupported = (chainId: Hex) => isOffered(chainId, 'sendBundle');

/** Whether the relay can publish transactions on the chain for accounts without native coins. */
export const isRelaySupported = (chainId: Hex) => isOffered(chainId, 'relayTransactions');

/** Also false if the relay does not respond, or while basic functionality is off. */
async function isOffered(chainId: Hex, feature: VigiloNetworkFeature): Promise<boolean> {
  if (!isBasicFunctionalityOn(ReduxService.store.getState())) return false;
  return getVigiloClient()
    .isSupported(chainId, feature)
    .catch(() => false);
}
