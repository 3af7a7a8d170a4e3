import {
  type CaipAccountId,
  type Hex,
  type InternalAccount,
  isCaipAccountId,
  isSameAddress,
  KnownCaipNamespace,
  parseCaipAccountId,
} from '@nembra/primitives';
import { getAccountNamespace, getEvmChainIdOfScope } from './scopes';
import type { Caip25Authorization } from './types';

type Scopes = Pick<Caip25Authorization, 'requiredScopes' | 'optionalScopes'>;
type OwnedAccount = Pick<InternalAccount, 'address' | 'scopes'>;

/** All scopes, without duplicates. */
export function getAllScopesFromCaip25CaveatValue({ requiredScopes, optionalScopes }: Scopes): string[] {
  return [...new Set([...Object.keys(requiredScopes), ...Object.keys(optionalScopes)])];
}

/** All account ids, without duplicates. */
export function getCaipAccountIdsFromCaip25CaveatValue(value: Scopes): CaipAccountId[] {
  return getPermittedAccountsForScopes(value, getAllScopesFromCaip25CaveatValue(value));
}

/** The account ids under these scopes, without duplicates. */
export function getPermittedAccountsForScopes(
  { requiredScopes, optionalScopes }: Scopes,
  scopes: readonly string[],
): CaipAccountId[] {
  const accounts = scopes.flatMap((scope) =>
    [requiredScopes, optionalScopes].flatMap((map) => map[scope]?.accounts ?? []),
  );
  return [...new Set(accounts)];
}

/** The EVM addresses, without duplicates. */
export function getEthAccounts(value: Scopes): Hex[] {
  const addresses = new Map<string, Hex>();
  for (const accountId of getCaipAccountIdsFromCaip25CaveatValue(value)) {
    const account = readAccountId(accountId);
    if (account?.namespace !== KnownCaipNamespace.Eip155) continue;
    const key = account.address.toLowerCase();
    if (!addresses.has(key)) addresses.set(key, account.address as Hex);
  }
  return [...addresses.values()];
}

/** The hex ids of the EVM chains. */
export function getPermittedEthChainIds(value: Scopes): Hex[] {
  return getAllScopesFromCaip25CaveatValue(value).flatMap((scope) => getEvmChainIdOfScope(scope) ?? []);
}

/** Whether the ids contain this account, on any chain of its kind. */
export function isInternalAccountInPermittedAccountIds(
  { address, scopes }: OwnedAccount,
  accountIds: readonly string[],
): boolean {
  const namespaces = scopes.map(getAccountNamespace);
  return accountIds.some((accountId) => {
    const account = readAccountId(accountId);
    return account !== undefined && namespaces.includes(account.namespace) && isSameAddress(account.address, address);
  });
}

/** Whether the ids contain the account of this id, on any chain of its kind. */
export function isCaipAccountIdInPermittedAccountIds(accountId: string, accountIds: readonly string[]): boolean {
  const sought = readAccountId(accountId);
  return (
    sought !== undefined &&
    accountIds.some((id) => {
      const account = readAccountId(id);
      return account?.namespace === sought.namespace && isSameAddress(account.address, sought.address);
    })
  );
}

/** Splits an account id into the kind of chain and the address; undefined for an invalid id. */
export function readAccountId(accountId: string): { namespace: string; address: string } | undefined {
  if (!isCaipAccountId(accountId)) return undefined;
  const { chainId, address } = parseCaipAccountId(accountId);
  const namespace = getAccountNamespace(chainId);
  return namespace === undefined ? undefined : { namespace, address };
}
