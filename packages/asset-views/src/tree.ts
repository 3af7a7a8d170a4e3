/*
 * Finds wallets, groups and accounts in the account tree, relying on group ids that begin with the
 * wallet's id and a slash. An unknown group gives an empty list and no error, so its balance adds
 * up to 0.
 */
import type { AccountsById, AccountsView, AccountTreeView, GroupBalanceRecord } from './types';

export function walletIdOf(groupId: string): string {
  return groupId.split('/')[0] ?? '';
}

export function getAccountIdsOfGroup({ accountTree }: AccountTreeView, groupId: string): readonly string[] {
  return accountTree.wallets[walletIdOf(groupId)]?.groups[groupId]?.accounts ?? [];
}

export function getAccountsOfGroup(
  tree: AccountTreeView,
  { internalAccounts }: AccountsView,
  groupId: string,
): AccountsById[string][] {
  // The empty array makes `flatMap` drop ids that have no stored account.
  return getAccountIdsOfGroup(tree, groupId).flatMap((accountId) => internalAccounts.accounts[accountId] ?? []);
}

export function getZeroGroupBalance(groupId: string, userCurrency: string): GroupBalanceRecord {
  return { walletId: walletIdOf(groupId), groupId, totalBalanceInUserCurrency: 0, userCurrency };
}
