import { isAccountGroupNameUniqueFromWallet, makeNameUnique } from '../names';
import type {
  AccountGroupId,
  AccountGroupMetadata,
  AccountTreeControllerState,
  AccountWalletId,
  AccountWalletMetadata,
} from '../types';

/** Names and flags from another phone, with the times at which the user chose them. */
export type SyncedMetadata = {
  wallet: AccountWalletMetadata;
  groups: Map<AccountGroupId, Omit<AccountGroupMetadata, 'lastSelected'>>;
};

/**
 * Applies all values of a wallet at once, so that two groups can swap their names. Returns the groups that were
 * renamed because of a conflict.
 */
export function applySyncedMetadata(
  state: AccountTreeControllerState,
  walletId: AccountWalletId,
  { wallet: walletMetadata, groups }: SyncedMetadata,
): AccountGroupId[] {
  const wallet = state.accountTree.wallets[walletId];
  if (!wallet) return [];
  if (walletMetadata.name) {
    state.accountWalletsMetadata[walletId] = walletMetadata;
    wallet.metadata.name = walletMetadata.name.value;
  }
  let hasNewName = false;
  for (const [groupId, fields] of groups) {
    const group = wallet.groups[groupId];
    if (!group) continue;
    state.accountGroupsMetadata[groupId] = { ...state.accountGroupsMetadata[groupId], ...fields };
    const { name, pinned, hidden } = fields;
    hasNewName ||= Boolean(name);
    Object.assign(group.metadata, {
      ...(name && { name: name.value }),
      ...(pinned && { pinned: pinned.value }),
      ...(hidden && { hidden: hidden.value }),
    });
  }
  return hasNewName ? settleConflicts(state, walletId) : [];
}

/**
 * Resolves equal names so that every phone gets the same result: default names change first, then the name that was
 * chosen later.
 */
function settleConflicts(state: AccountTreeControllerState, walletId: AccountWalletId): AccountGroupId[] {
  const wallet = state.accountTree.wallets[walletId]!;
  const timeOf = (groupId: AccountGroupId) => state.accountGroupsMetadata[groupId]?.name?.lastUpdatedAt ?? 0;
  const rankOf = (groupId: AccountGroupId) => timeOf(groupId) || Number.POSITIVE_INFINITY;
  const indexOf = (groupId: AccountGroupId) => wallet.groups[groupId]!.metadata.entropy?.groupIndex ?? 0;
  const latestFirst = (Object.keys(wallet.groups) as AccountGroupId[]).sort(
    (left, right) => rankOf(right) - rankOf(left) || indexOf(right) - indexOf(left),
  );
  return latestFirst.filter((groupId) => {
    const { metadata } = wallet.groups[groupId]!;
    if (isAccountGroupNameUniqueFromWallet(wallet, groupId, metadata.name)) return false;
    const value = makeNameUnique(wallet, groupId, metadata.name);
    metadata.name = value;
    state.accountGroupsMetadata[groupId] = {
      ...state.accountGroupsMetadata[groupId],
      // One millisecond later than the replaced name, so that other phones accept it.
      name: { value, lastUpdatedAt: timeOf(groupId) + 1 },
    };
    return true;
  });
}
