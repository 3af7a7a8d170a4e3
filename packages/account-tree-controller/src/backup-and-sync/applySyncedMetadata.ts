import { isAccountGroupNameUniqueFromWallet, makeNameUnique } from '../names';
import type {
  AccountGroupId,
  AccountGroupMetadata,
  AccountTreeControllerState,
  AccountWalletId,
  AccountWalletMetadata,
} from '../types';

/** Values of another phone, with the times at which they were chosen there. */
export type SyncedMetadata = {
  wallet: AccountWalletMetadata;
  groups: Map<AccountGroupId, Omit<AccountGroupMetadata, 'lastSelected'>>;
};

/**
 * Takes all values of one wallet at once, so that two groups can swap their names. Gives the groups that had to give way
 * to another one of the same name.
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

/** The later name gives way, and one that nobody has chosen before all: every phone has to come to the same answer. */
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
      // Just later than the name that it replaces, so that it reaches the other phones.
      name: { value, lastUpdatedAt: timeOf(groupId) + 1 },
    };
    return true;
  });
}
