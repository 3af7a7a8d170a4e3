/*
 * Carries account names from the old records over to groups. The number of distinct addresses
 * decides how many groups must exist; then each group is matched to a record through the addresses
 * of its accounts. Groups have to be created first, because the matching reads them from the tree.
 * The names are only returned, not applied here.
 */
import { isSameAddress, isTimeMs, isValidHexAddress } from '@nembra/primitives';
import { BackupAndSyncAnalyticsEvent } from './analytics';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';
import { createMissingGroups, type SyncedWallet } from './createMissingGroups';
import type { UserStorageSyncedWalletGroup } from './records';
import { getLegacyAccountsFromUserStorage } from './userStorage';

const MOST_ACCOUNTS = 1_000;

/**
 * Reads the records of older versions, which stored one for each account. Creates a group for each, and returns the
 * names in the present format.
 */
export async function performLegacyAccountSyncing(
  context: BackupAndSyncContext,
  wallet: SyncedWallet,
): Promise<UserStorageSyncedWalletGroup[]> {
  const { controller, messenger, emitAnalyticsEventFn } = context;
  const { profileId } = wallet;
  const records = await getLegacyAccountsFromUserStorage(context, wallet.entropySource);
  // Lower-case keys make records whose addresses differ only in case count once; the last one
  // wins. Records without a valid address are dropped.
  const accounts = new Map(
    records.flatMap((record) => (record.a && isValidHexAddress(record.a) ? [[record.a.toLowerCase(), record]] : [])),
  );
  if (accounts.size === 0) return [];
  // Only the count matters, not which account had which index: three addresses give 0, 1 and 2.
  const groupIndices = Array.from({ length: Math.min(accounts.size, MOST_ACCOUNTS) }, (_, index) => index);
  await createMissingGroups(context, wallet, groupIndices, BackupAndSyncAnalyticsEvent.LegacyGroupAddedFromAccount);

  const groups = Object.values(controller.state.accountTree.wallets[wallet.id]?.groups ?? {});
  const named = groups.flatMap(({ accounts: accountIds, metadata }): UserStorageSyncedWalletGroup[] => {
    const addresses = accountIds.map(
      (accountId) => messenger.call('AccountsController:getAccount', accountId)?.address,
    );
    const record = [...accounts.values()].find(({ a }) =>
      addresses.some((address) => address && isSameAddress(address, a!)),
    );
    if (!record?.n || !metadata.entropy) return [];
    // A name equal to the present one sends no event but is still returned, with its time.
    if (record.n !== metadata.name) {
      emitAnalyticsEventFn({ action: BackupAndSyncAnalyticsEvent.LegacyGroupRenamed, profileId });
    }
    // The user chose this name at an unknown time. The time 1 lets it replace a default name.
    const lastUpdatedAt = isTimeMs(record.nlu) && record.nlu > 0 ? record.nlu : 1;
    return [{ groupIndex: metadata.entropy.groupIndex, name: { value: record.n, lastUpdatedAt } }];
  });
  // Not reached without a valid record, because of the early return above.
  emitAnalyticsEventFn({ action: BackupAndSyncAnalyticsEvent.LegacySyncingDone, profileId });
  return named;
}
