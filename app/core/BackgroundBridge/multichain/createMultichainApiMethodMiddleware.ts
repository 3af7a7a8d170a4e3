import {
  type Caip25CaveatValue,
  Caip25EndowmentPermissionName,
  type SessionScopes,
  toCaip25Permission,
} from '@nembra/caip25';
import {
  createMethodMiddleware,
  type JsonRpcRequest,
  type MethodHandler,
  type Middleware,
} from '@nembra/json-rpc-engine';
import type { RequestedPermissions } from '@nembra/permission-controller';
import { isObject, type Json, providerErrors, rpcErrors } from '@nembra/primitives';
import { MESSAGE_TYPE } from '~/core/RPCMethods';
import { readSessionRequest } from './readSessionRequest';

/** Notifications that the wallet sends to a page on the CAIP channel. */
export const MultichainApiNotifications = {
  sessionChanged: 'wallet_sessionChanged',
  walletNotify: 'wallet_notify',
} as const;

export type MultichainApiHooks = {
  getSession(): Caip25CaveatValue | undefined;
  describeSession(value: Caip25CaveatValue): Promise<{ sessionScopes: SessionScopes; sessionProperties?: Json }>;
  getSessionScopes(value: Caip25CaveatValue): SessionScopes;
  isScopeSupported(scope: string): boolean;
  requestPermissions(requested: RequestedPermissions, request: JsonRpcRequest): Promise<unknown>;
  revokePermission(name: string): void;
  removeChains(scopes: string[]): void;
  /** Runs a method on one chain as if the site were connected there, with the accounts that it may see there. */
  invoke(request: JsonRpcRequest, scope: string, accounts: readonly string[]): Promise<unknown>;
};

const createSession: MethodHandler<
  Pick<MultichainApiHooks, 'getSession' | 'describeSession' | 'isScopeSupported' | 'requestPermissions'>
> = {
  methodNames: [MESSAGE_TYPE.WALLET_CREATE_SESSION],
  hookNames: { getSession: true, describeSession: true, isScopeSupported: true, requestPermissions: true },
  async implementation(request, response, _next, end, hooks) {
    const value = readSessionRequest(request.params, hooks.isScopeSupported);
    await hooks.requestPermissions(toCaip25Permission(value), request);
    const session = hooks.getSession();
    if (!session) throw rpcErrors.internal('The session has ended already.');
    response.result = await hooks.describeSession(session);
    end();
  },
};

const getSession: MethodHandler<Pick<MultichainApiHooks, 'getSession' | 'getSessionScopes'>> = {
  methodNames: [MESSAGE_TYPE.WALLET_GET_SESSION],
  hookNames: { getSession: true, getSessionScopes: true },
  implementation(_request, response, _next, end, hooks) {
    const session = hooks.getSession();
    response.result = { sessionScopes: session ? hooks.getSessionScopes(session) : {} };
    end();
  },
};

const revokeSession: MethodHandler<Pick<MultichainApiHooks, 'getSession' | 'revokePermission' | 'removeChains'>> = {
  methodNames: [MESSAGE_TYPE.WALLET_REVOKE_SESSION],
  hookNames: { getSession: true, revokePermission: true, removeChains: true },
  implementation({ params }, response, _next, end, hooks) {
    const scopes = isObject(params) ? params.scopes : undefined;
    if (hooks.getSession()) {
      if (Array.isArray(scopes)) hooks.removeChains(scopes.map(String));
      else hooks.revokePermission(Caip25EndowmentPermissionName);
    }
    response.result = true;
    end();
  },
};

const invokeMethod: MethodHandler<Pick<MultichainApiHooks, 'getSession' | 'getSessionScopes' | 'invoke'>> = {
  methodNames: [MESSAGE_TYPE.WALLET_INVOKE_METHOD],
  hookNames: { getSession: true, getSessionScopes: true, invoke: true },
  async implementation(request, response, _next, end, { getSession: readSession, getSessionScopes, invoke }) {
    const { scope, request: inner } = isObject(request.params) ? request.params : {};
    if (typeof scope !== 'string' || !isObject(inner) || typeof inner.method !== 'string') {
      throw rpcErrors.invalidParams('Expected a scope and a request.');
    }
    const session = readSession();
    const scopes = session ? getSessionScopes(session) : {};
    const granted = Object.hasOwn(scopes, scope) ? scopes[scope] : undefined;
    if (!granted?.methods.includes(inner.method)) throw providerErrors.unauthorized();
    const { method, params = [] } = inner;
    response.result = await invoke({ ...request, method, params }, scope, granted.accounts);
    end();
  },
};

/** Answers the methods of multichain sessions (CAIP-25, CAIP-27 and related ones). */
export function createMultichainApiMethodMiddleware(hooks: MultichainApiHooks): Middleware {
  return createMethodMiddleware([createSession, getSession, revokeSession, invokeMethod], hooks);
}
