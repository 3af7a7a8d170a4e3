import type { Middleware } from '@nembra/json-rpc-engine';
import { isClearedRequest, isUserRejection, rpcErrors } from '@nembra/primitives';
import { onRPCRequestRejectedByUser } from '~/actions/originThrottling';
import { clearApprovals, MESSAGE_TYPE, TYPED_DATA_METHODS } from '~/core/RPCMethods';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { NUMBER_OF_REJECTIONS_THRESHOLD, selectIsOriginBlockedForRPCRequests } from '~/selectors/originThrottling';

/** What brings something before the user. A site that is blocked can still read. */
const ASKING_METHODS: readonly string[] = [
  ...TYPED_DATA_METHODS,
  MESSAGE_TYPE.PERSONAL_SIGN,
  MESSAGE_TYPE.ADD_ETHEREUM_CHAIN,
  MESSAGE_TYPE.SWITCH_ETHEREUM_CHAIN,
  MESSAGE_TYPE.WATCH_ASSET,
  MESSAGE_TYPE.ETH_REQUEST_ACCOUNTS,
  MESSAGE_TYPE.WALLET_CREATE_SESSION,
  'eth_sendTransaction',
  'wallet_requestPermissions',
  'wallet_sendCalls',
];

/** More than anybody answers. Each takes up room, and the node's time, before it is seen. */
const MOST_WAITING = 20;
const waitingByOrigin = new Map<string, number>();

/** Stops a site that keeps asking for what the user refuses, or asks for more than anybody can answer. */
export function createOriginThrottlingMiddleware(): Middleware {
  return ({ method, origin = '' }, response, next, end) => {
    if (!ASKING_METHODS.includes(method)) return next();
    const { store } = ReduxService;
    if (selectIsOriginBlockedForRPCRequests(store.getState(), origin)) {
      return end(rpcErrors.limitExceeded('The user has refused too many requests of this site. Try again later.'));
    }
    const waiting = waitingByOrigin.get(origin) ?? 0;
    if (waiting >= MOST_WAITING) return end(rpcErrors.limitExceeded('Too many requests wait for the user.'));
    waitingByOrigin.set(origin, waiting + 1);
    return next((proceed) => {
      const left = (waitingByOrigin.get(origin) ?? 1) - 1;
      if (left > 0) waitingByOrigin.set(origin, left);
      else waitingByOrigin.delete(origin);
      try {
        if (isUserRejection(response.error) && !isClearedRequest(response.error)) noteRefusal(origin);
      } finally {
        proceed();
      }
    });
  };
}

function noteRefusal(origin: string): void {
  const { store } = ReduxService;
  store.dispatch(onRPCRequestRejectedByUser(origin));
  if (store.getState().originThrottling.origins[origin]?.rejections !== NUMBER_OF_REJECTIONS_THRESHOLD) return;
  // What it has asked beside would come up over the question whether it may go on.
  clearApprovals((approval) => approval.origin === origin);
  NavigationHolder.navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
    screen: RouteNames.MODAL.ORIGIN_SPAM_MODAL,
    params: { origin },
  });
}
