import type { MethodHandler } from '@nembra/json-rpc-engine';
import { rpcErrors } from '@nembra/primitives';
import { trackDappViewedEvent } from '~/core/Analytics';
import { getOrigin } from '~/util/browser';
import { MESSAGE_TYPE } from '../messageTypes';
import type { PermissionHooks } from './handlers';

type Hooks = Pick<
  PermissionHooks,
  'getAccounts' | 'getCaip25PermissionFromLegacyPermissionsForOrigin' | 'requestPermissionsForOrigin'
> & { getUnlockPromise(): Promise<void> };

/** Shared by all connections: a site that reloads repeatedly must not pile up requests that wait for the unlock. */
const originsInProgress = new Set<string>();

export const requestAccountsHandler: MethodHandler<Hooks> = {
  methodNames: [MESSAGE_TYPE.ETH_REQUEST_ACCOUNTS],
  hookNames: {
    getAccounts: true,
    getUnlockPromise: true,
    getCaip25PermissionFromLegacyPermissionsForOrigin: true,
    requestPermissionsForOrigin: true,
  },
  async implementation({ origin = '' }, response, _next, end, hooks) {
    if (originsInProgress.has(origin)) {
      throw rpcErrors.resourceUnavailable('Already processing eth_requestAccounts. Please wait.');
    }
    const known = hooks.getAccounts({ ignoreLock: true });
    if (known.length > 0) {
      originsInProgress.add(origin);
      try {
        await hooks.getUnlockPromise();
      } finally {
        originsInProgress.delete(origin);
      }
      // The permission may have changed while the wallet was locked.
      response.result = hooks.getAccounts({ ignoreLock: true });
    } else {
      await hooks.requestPermissionsForOrigin(hooks.getCaip25PermissionFromLegacyPermissionsForOrigin());
      const accounts = hooks.getAccounts({ ignoreLock: true });
      response.result = accounts;
      // A remote connection has an id as its origin, and no page here.
      if (getOrigin(origin)) {
        trackDappViewedEvent({ hostname: origin, numberOfConnectedAccounts: accounts.length });
      }
    }
    end();
  },
};
