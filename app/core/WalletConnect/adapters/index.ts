import {
  type Caip25CaveatValue,
  getAllScopesFromCaip25CaveatValue,
  setChainIdsInCaip25CaveatValue,
} from '@nembra/caip25';
import { type CaipChainId, rpcErrors } from '@nembra/primitives';
import { EngineHolder } from '~/core/Engine/holder';
import { listAllProposedChains, SESSION_EVENTS, type SessionNamespaces, type SessionNeeds } from '../namespaces';
import { getAdapter, getAllAdapters } from './registry';
import type { AdapterRequest } from './types';

export { getAdapter, getAllAdapters, getAllRegisteredNamespaces, registerAdapter } from './registry';
export type * from './types';

const namespaceOf = (id: string): string => id.split(':')[0] ?? '';

/** Throws the error that the dapp gets. */
export async function handleRequestByAdapter(request: AdapterRequest): Promise<unknown> {
  const adapter = getAdapter(namespaceOf(request.scope));
  if (!adapter?.methods.includes(request.method)) throw rpcErrors.methodNotFound();
  return adapter.handleRequest(request);
}

export const isRedirectMethodByAdapterChain = ({ scope, method }: { scope: string; method: string }): boolean =>
  getAdapter(namespaceOf(scope))?.redirectMethods.includes(method) ?? false;

export const normalizeCaipChainIdInboundByAdapter = (caipChainId: string): string =>
  getAdapter(namespaceOf(caipChainId))?.normalizeCaipChainIdInbound?.(caipChainId) ?? caipChainId;

/**
 * Returns the wallet's id of a proposed chain, if an adapter serves it and the wallet has an account there that can
 * sign.
 */
export function findAdapterScope(proposed: string): CaipChainId | undefined {
  const scope = normalizeCaipChainIdInboundByAdapter(proposed) as CaipChainId;
  const isServed =
    getAdapter(namespaceOf(scope)) !== undefined &&
    EngineHolder.context.MultichainRoutingService.getSupportedMethods(scope).length > 0;
  return isServed ? scope : undefined;
}

/** Adds the proposed chains that adapters serve to a permission. */
export function enrichCaveatValueByAdapters({
  proposal,
  caveatValue,
}: {
  proposal: SessionNeeds;
  caveatValue: Caip25CaveatValue;
}): Caip25CaveatValue {
  const scopes = listAllProposedChains(proposal).flatMap((chain) => findAdapterScope(chain) ?? []);
  return setChainIdsInCaip25CaveatValue(caveatValue, [
    ...new Set([...getAllScopesFromCaip25CaveatValue(caveatValue), ...scopes]),
  ]);
}

/**
 * Returns what a session may use of the adapters' chains: those with a permitted account. The chains get the names of
 * the proposal, because the dapp knows no others.
 */
export function getScopedPermissionsByAdapters(
  value: Caip25CaveatValue | undefined,
  proposal: SessionNeeds,
): SessionNamespaces {
  const proposed = listAllProposedChains(proposal);
  const namesOf = (scope: string) => {
    const names = proposed.filter((chain) => normalizeCaipChainIdInboundByAdapter(chain) === scope);
    return names.length > 0 ? [...new Set(names)] : [scope];
  };
  const scopes = Object.entries({ ...value?.requiredScopes, ...value?.optionalScopes });
  const served = getAllAdapters().map(({ namespace, methods }): [string, SessionNamespaces[string]] => {
    const own = scopes.filter(([scope, { accounts }]) => namespaceOf(scope) === namespace && accounts.length > 0);
    const chains = own.flatMap(([scope]) => namesOf(scope));
    const accounts = own.flatMap(([scope, held]) =>
      namesOf(scope).flatMap((name) => held.accounts.map((id) => name + id.slice(scope.length))),
    );
    return [namespace, { chains, methods: [...methods], events: [...SESSION_EVENTS], accounts }];
  });
  return Object.fromEntries(served.filter(([, { chains }]) => chains.length > 0));
}
