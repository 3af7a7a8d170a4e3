import { type CaipAccountId, isCaipChainId, toCaipAccountId } from '@nembra/primitives';
import { readAccountId } from './read';
import { getAccountNamespace, isWalletScope } from './scopes';
import type { Caip25Authorization, Caip25Scopes } from './types';

/** Returns a copy with exactly these chains. Existing scopes keep their accounts, and scopes without a chain stay. */
export function setChainIdsInCaip25CaveatValue<Value extends Caip25Authorization>(
  value: Value,
  scopes: readonly string[],
): Value {
  const { requiredScopes, optionalScopes } = value;
  const keep = (map: Caip25Scopes) =>
    Object.fromEntries(Object.entries(map).filter(([scope]) => isWalletScope(scope) || scopes.includes(scope)));
  const added = scopes.filter((scope) => !requiredScopes[scope] && !optionalScopes[scope]);
  return {
    ...value,
    requiredScopes: keep(requiredScopes),
    optionalScopes: { ...keep(optionalScopes), ...Object.fromEntries(added.map((scope) => [scope, { accounts: [] }])) },
  };
}

/** Returns a copy in which every scope has the accounts that match its kind of chain. */
export function setNonSCACaipAccountIdsInCaip25CaveatValue<Value extends Caip25Authorization>(
  value: Value,
  accountIds: readonly string[],
): Value {
  const accounts = accountIds.flatMap((accountId) => readAccountId(accountId) ?? []);
  const fill = (map: Caip25Scopes): Caip25Scopes =>
    Object.fromEntries(
      Object.keys(map).map((scope) => {
        const namespace = getAccountNamespace(scope);
        const addresses = accounts.filter((account) => account.namespace === namespace).map(({ address }) => address);
        const ids: CaipAccountId[] = isCaipChainId(scope)
          ? addresses.map((address) => toCaipAccountId(scope, address))
          : [];
        return [scope, { accounts: [...new Set(ids)] }];
      }),
    );
  return { ...value, requiredScopes: fill(value.requiredScopes), optionalScopes: fill(value.optionalScopes) };
}

/** Merges two permissions into one that grants everything of both. */
export function mergeCaip25CaveatValues<Value extends Caip25Authorization>(
  value: Value,
  added: Caip25Authorization,
): Value {
  const merge = (left: Caip25Scopes, right: Caip25Scopes): Caip25Scopes => {
    const merged = { ...left };
    for (const [scope, { accounts }] of Object.entries(right)) {
      merged[scope] = { accounts: [...new Set([...(left[scope]?.accounts ?? []), ...accounts])] };
    }
    return merged;
  };
  return {
    ...value,
    requiredScopes: merge(value.requiredScopes, added.requiredScopes),
    optionalScopes: merge(value.optionalScopes, added.optionalScopes),
    sessionProperties: { ...value.sessionProperties, ...added.sessionProperties },
  };
}

/** The scopes that were added or changed, and the removed ones with their former accounts. */
export function getAuthorizationDifference(
  value: Caip25Authorization,
  previous: Caip25Authorization,
): { changedAuthorization: Caip25Authorization; removedAuthorization: Caip25Authorization } {
  const differ = (
    left: Caip25Authorization,
    right: Caip25Authorization,
    isKept: typeof isChanged,
  ): Caip25Authorization => {
    const pick = (map: 'requiredScopes' | 'optionalScopes') =>
      Object.fromEntries(Object.entries(left[map]).filter(([scope]) => isKept(left[map][scope], right[map][scope])));
    return {
      requiredScopes: pick('requiredScopes'),
      optionalScopes: pick('optionalScopes'),
      sessionProperties: left.sessionProperties,
    };
  };
  return {
    changedAuthorization: differ(value, previous, isChanged),
    removedAuthorization: differ(previous, value, (_, successor) => !successor),
  };
}

type Scope = Caip25Scopes[string] | undefined;

function isChanged(scope: Scope, previous: Scope): boolean {
  const accounts = scope?.accounts ?? [];
  return (
    !previous ||
    previous.accounts.length !== accounts.length ||
    accounts.some((account, index) => account !== previous.accounts[index])
  );
}
