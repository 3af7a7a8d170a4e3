import { type Caip25CaveatValue, type Caip25Scopes, KnownSessionProperties } from '@nembra/caip25';
import { isCaipAccountId, isObject, type Json, JsonRpcError, rpcErrors } from '@nembra/primitives';

/** The error code of CAIP-25. */
const UNSUPPORTED_CHAINS = 5100;
const MOST_SCOPES = 100;

/**
 * Converts a site's session request to a permission. Optional chains that the wallet lacks are left out; a missing
 * required chain is an error.
 */
export function readSessionRequest(params: unknown, isSupported: (scope: string) => boolean): Caip25CaveatValue {
  if (!isObject(params) || Array.isArray(params)) throw rpcErrors.invalidParams('Expected a record of scopes.');
  const read = (scopes: unknown) => readScopes(scopes, isSupported);
  const required = read(params.requiredScopes);
  const optional = read(params.optionalScopes);
  if (required.unsupported.length > 0 || Object.keys({ ...required.scopes, ...optional.scopes }).length === 0) {
    throw new JsonRpcError(UNSUPPORTED_CHAINS, 'Requested scopes are not supported');
  }
  const properties = isObject(params.sessionProperties) ? params.sessionProperties : {};
  const known = Object.values(KnownSessionProperties).filter((name) => properties[name] === true);
  return {
    requiredScopes: required.scopes,
    optionalScopes: optional.scopes,
    sessionProperties: Object.fromEntries(known.map((name): [string, Json] => [name, true])),
    isMultichainOrigin: true,
  };
}

function readScopes(
  given: unknown,
  isSupported: (scope: string) => boolean,
): { scopes: Caip25Scopes; unsupported: string[] } {
  const named = Object.entries(isObject(given) ? given : {}).map(([name, content]) => {
    const { references, accounts } = isObject(content) ? content : {};
    return { name, accounts, references: Array.isArray(references) ? references : undefined };
  });
  // The scopes are counted before they are expanded: a long name with many references would exhaust the memory.
  const count = named.reduce((sum, { references }) => sum + (references?.length ?? 1), 0);
  if (count > MOST_SCOPES) throw rpcErrors.invalidParams('Too many scopes.');
  const entries = named.flatMap(({ name, accounts, references }) => {
    // A request can name a whole kind of chain, and list its chains beside it.
    const scopes = references ? references.map((reference) => `${name}:${reference}`) : [name];
    return scopes.map((scope) => [scope, accounts] as const);
  });
  const scopes: Caip25Scopes = {};
  const unsupported: string[] = [];
  for (const [scope, accounts] of entries) {
    if (!isSupported(scope)) unsupported.push(scope);
    else scopes[scope] = { accounts: readAccounts(accounts, scope) };
  }
  return { scopes, unsupported };
}

function readAccounts(accounts: unknown, scope: string) {
  return Array.isArray(accounts)
    ? accounts.filter(isCaipAccountId).filter((accountId) => accountId.startsWith(`${scope}:`))
    : [];
}
