/*
 * Compares the wanted group indices with the account tree, has the multichain account service fill
 * the gaps, then checks the tree again to see which groups really appeared.
 */
import { toMultichainAccountGroupId } from '../ids';
import type { AccountGroupId, AccountWalletId } from '../types';
import type { BackupAndSyncAnalyticsEvent } from './analytics';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';

export type SyncedWallet = { id: AccountWalletId; entropySource: string; profileId: string };

/** Creates the groups that exist on another phone, with all groups before them, and returns the new ones. */
export async function createMissingGroups(
  { controller, messenger, emitAnalyticsEventFn }: BackupAndSyncContext,
  { id, entropySource, profileId }: SyncedWallet,
  groupIndices: number[],
  action: BackupAndSyncAnalyticsEvent,
): Promise<AccountGroupId[]> {
  const hasGroup = (groupId: AccountGroupId) => Boolean(controller.state.accountTree.wallets[id]?.groups[groupId]);
  // The -1 covers an empty list: the length below becomes 0 and the service isn't called. Indices
  // 1 and 3 give 3, so groups 0 to 3 are checked.
  const toGroupIndex = Math.max(-1, ...groupIndices);
  const allIds = Array.from({ length: toGroupIndex + 1 }, (_, index) => toMultichainAccountGroupId(id, index));
  const missing = allIds.filter((groupId) => !hasGroup(groupId));
  if (missing.length === 0) return [];
  await messenger.call('MultichainAccountService:createMultichainAccountGroups', { entropySource, toGroupIndex });
  // `hasGroup` reads the state anew, so groups that are still absent are neither returned nor
  // reported.
  const created = missing.filter(hasGroup);
  for (const _ of created) emitAnalyticsEventFn({ action, profileId });
  return created;
}
