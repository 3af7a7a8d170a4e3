import type { Caip25CaveatValue } from '@nembra/caip25';
import { rpcErrors } from '@nembra/primitives';
import type { SessionNamespaces } from '../namespaces';
import { getAdapter, getAllAdapters } from './registry';
import type { AdapterRequest } from './types';

export { getAdapter, getAllAdapters, getAllRegisteredNamespaces, registerAdapter } from './registry';
export type * from './types';

const namespaceOf = (id: string): string => id.split(':')[0] ?? '';

/** Fails with what the dapp is told. */
export async function handleRequestByAdapter(request: AdapterRequest): Promise<unknown> {
  const adapter = getAdapter(namespaceOf(request.scope));
  if (!adapter?.methods.includes(request.method)) throw rpcErrors.methodNotFound();
  return adapter.handleRequest(request);
}

export const isRedirectMethodByAdapterChain = ({ scope, method }: { scope: string; method: string }): boolean =>
  getAdapter(namespaceOf(scope))?.redirectMethods.includes(method) ?? false;

export const normalizeCaipChainIdInboundByAdapter = (caipChainId: string): string =>
  getAdapter(namespaceOf(caipChainId))?.normalizeCaipChainIdInbound?.(caipChainId) ?? caipChainId;

/** What a session may use of the chains that adapters serve: those for which it has been given an account. */
export function getScopedPermissionsByAdapters(value: Caip25CaveatValue | undefined): SessionNamespaces {
  const scopes = Object.entries({ ...value?.requiredScopes, ...value?.optionalScopes });
  const served = getAllAdapters().map(({ namespace, methods }): [string, SessionNamespaces[string]] => {
    const own = scopes.filter(([scope, { accounts }]) => namespaceOf(scope) === namespace && accounts.length > 0);
    const accounts: string[] = own.flatMap(([, scope]) => scope.accounts);
    return [namespace, { chains: own.map(([scope]) => scope), methods: [...methods], events: [], accounts }];
  });
  return Object.fromEntries(served.filter(([, { chains }]) => chains.length > 0));
}
