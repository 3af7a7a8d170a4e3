import type { CaipAccountId, CaipChainId, Hex, Json } from '@nembra/primitives';
import { EVM_SESSION_METHODS, EVM_SESSION_NOTIFICATIONS } from './methods';
import {
  getAllScopesFromCaip25CaveatValue,
  getEthAccounts,
  getPermittedAccountsForScopes,
  getPermittedEthChainIds,
} from './read';
import { getEvmChainIdOfScope, isWalletScope } from './scopes';
import type { Caip25Authorization } from './types';

export type SessionScope = { methods: string[]; notifications: string[]; accounts: CaipAccountId[] };
export type SessionScopes = Record<string, SessionScope>;

export type SessionScopeOptions = {
  /** The supported methods of a non-EVM chain. */
  getNonEvmSupportedMethods(scope: CaipChainId): string[];
  sortAccountIdsByLastSelected?(accountIds: CaipAccountId[]): CaipAccountId[];
};

/** The session as the site sees it: methods, notifications and accounts of each scope. */
export function getSessionScopes(
  value: Pick<Caip25Authorization, 'requiredScopes' | 'optionalScopes'>,
  { getNonEvmSupportedMethods, sortAccountIdsByLastSelected = (accountIds) => accountIds }: SessionScopeOptions,
): SessionScopes {
  return Object.fromEntries(
    getAllScopesFromCaip25CaveatValue(value).map((scope) => {
      const isEvmChain = getEvmChainIdOfScope(scope) !== undefined;
      const hasMethodsOfItsOwn = !isEvmChain && !isWalletScope(scope);
      return [
        scope,
        {
          methods: [
            ...(isEvmChain ? EVM_SESSION_METHODS : []),
            ...(hasMethodsOfItsOwn ? getNonEvmSupportedMethods(scope as CaipChainId) : []),
          ],
          notifications: isEvmChain ? [...EVM_SESSION_NOTIFICATIONS] : [],
          accounts: sortAccountIdsByLastSelected(getPermittedAccountsForScopes(value, [scope])),
        },
      ];
    }),
  );
}

/** The session's properties, with the capabilities of each EVM account under "capabilities". */
export async function getSessionProperties(
  value: Caip25Authorization,
  { getCapabilities }: { getCapabilities(address: Hex, chainIds: Hex[]): Promise<Record<string, Json>> },
): Promise<Record<string, Json>> {
  const chainIds = getPermittedEthChainIds(value);
  const addresses = chainIds.length > 0 ? getEthAccounts(value) : [];
  if (addresses.length === 0) return value.sessionProperties;
  const capabilities = await Promise.all(
    addresses.map(async (address) => [address, await getCapabilities(address, chainIds)] as const),
  );
  return { ...value.sessionProperties, capabilities: Object.fromEntries(capabilities) };
}
