import type { Hex } from '@nembra/primitives';
import { VigiloClient, type VigiloNetworkFeature } from '@nembra/vigilo-api-service';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { isBasicFunctionalityOn } from '~/util/remoteFeatureFlag';

type GetBearerToken = () => Promise<string | undefined>;

let getToken: GetBearerToken | undefined;
let client: VigiloClient | undefined;

/** From now on the relay is asked with these tokens. */
export function setVigiloApiAuth(getBearerToken: GetBearerToken): void {
  getToken = getBearerToken;
}

/** The relay, as the app's own payments use it. */
export function getVigiloClient(): VigiloClient {
  client ??= new VigiloClient({
    baseUrlTemplate: buildSettings.vigiloUrlForm,
    clientId: 'mobile',
    fetch: (...args) => fetch(...args),
    getBearerToken: async () => getToken?.(),
  });
  return client;
}

/** Whether the relay takes several transactions of an account as one bundle. */
export const isSendBundleSupported = (chainId: Hex) => isOffered(chainId, 'sendBundle');

/** Whether the relay sends transactions on the chain for accounts without coins. */
export const isRelaySupported = (chainId: Hex) => isOffered(chainId, 'relayTransactions');

/** False also when the relay cannot be asked, or may not be. */
async function isOffered(chainId: Hex, feature: VigiloNetworkFeature): Promise<boolean> {
  if (!isBasicFunctionalityOn(ReduxService.store.getState())) return false;
  return getVigiloClient()
    .isSupported(chainId, feature)
    .catch(() => false);
}
