import {
  type Caip25Authorization,
  type Caip25CaveatValue,
  type Caip25PermissionRequest,
  getAllScopesFromCaip25CaveatValue,
  getCaipAccountIdsFromCaip25CaveatValue,
  isInternalAccountInPermittedAccountIds,
  setChainIdsInCaip25CaveatValue,
  setNonSCACaipAccountIdsInCaip25CaveatValue,
  toCaip25Permission,
} from '@nembra/caip25';
import {
  anyScopesMatch,
  type CaipAccountId,
  type CaipChainId,
  type InternalAccount,
  toCaipAccountId,
} from '@nembra/primitives';
import type { AccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';

/** The accounts and networks that a site will get. */
export type Selection = { groupIds: readonly string[]; chainIds: readonly CaipChainId[] };

type Groups = readonly AccountGroupWithInternalAccounts[];

/** Reads the wallet's accounts and networks that are named in the permissions. */
export function readSelection(
  values: readonly Caip25Authorization[],
  groups: Groups,
  chainIds: readonly CaipChainId[],
): Selection {
  // A site usually has its accounts on every network. One id of each is enough to recognise it.
  const ids = values.flatMap(getCaipAccountIdsFromCaip25CaveatValue);
  const accountIds = [...new Map(ids.map((id) => [id.replace(/:[^:]+:/, ':'), id])).values()];
  const scopes = values.flatMap(getAllScopesFromCaip25CaveatValue);
  return {
    groupIds: groups
      .filter(({ accounts }) => accounts.some((account) => isInternalAccountInPermittedAccountIds(account, accountIds)))
      .map(({ id }) => id),
    chainIds: chainIds.filter((chainId) => scopes.includes(chainId)),
  };
}

/** The accounts of the selected groups on the given chains, with the account id for each chain. */
export function getCaip25AccountIdsFromAccountGroupAndScope(
  groups: Groups,
  chainIds: readonly CaipChainId[],
): CaipAccountId[] {
  return groups.flatMap(({ accounts }) =>
    chainIds.flatMap((chainId) =>
      accounts.filter((account) => livesOn(account, chainId)).map(({ address }) => toCaipAccountId(chainId, address)),
    ),
  );
}

export const livesOn = ({ scopes }: Pick<InternalAccount, 'scopes'>, chainId: CaipChainId): boolean =>
  anyScopesMatch(scopes, chainId.startsWith('eip155:') ? 'eip155:0' : chainId);

/** Whether a site would get nothing, because none of the accounts exists on any of the chains. */
export const isNothing = ({ groupIds, chainIds }: Selection, groups: Groups): boolean =>
  getCaip25AccountIdsFromAccountGroupAndScope(
    groups.filter(({ id }) => groupIds.includes(id)),
    chainIds,
  ).length === 0;

/** Replaces the accounts and chains with the selected ones, and keeps everything else. */
export function withSelection(
  value: Caip25CaveatValue,
  { groupIds, chainIds }: Selection,
  groups: Groups,
): Caip25CaveatValue {
  const selected = groups.filter(({ id }) => groupIds.includes(id));
  return setNonSCACaipAccountIdsInCaip25CaveatValue(
    setChainIdsInCaip25CaveatValue(value, chainIds),
    getCaip25AccountIdsFromAccountGroupAndScope(selected, chainIds),
  );
}

export const getCaip25PermissionsResponse = (
  requested: Caip25CaveatValue,
  selection: Selection,
  groups: Groups,
): Caip25PermissionRequest => toCaip25Permission(withSelection(requested, selection, groups));
