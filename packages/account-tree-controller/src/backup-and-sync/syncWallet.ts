import { createProjectLogger } from '@nembra/controller-host';
import type { AccountGroupId, AccountGroupMetadata, AccountWalletObject } from '../types';
import { BackupAndSyncAnalyticsEvent } from './analytics';
import type { SyncedMetadata } from './applySyncedMetadata';
import { compareAndSyncMetadata } from './compareAndSyncMetadata';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';
import { createMissingGroups, type SyncedWallet } from './createMissingGroups';
import { performLegacyAccountSyncing } from './performLegacyAccountSyncing';
import type { UserStorageSyncedWallet, UserStorageSyncedWalletGroup } from './records';
import {
  getGroupsFromUserStorage,
  getWalletFromUserStorage,
  pushGroupsToUserStorage,
  pushWalletToUserStorage,
} from './userStorage';

const log = createProjectLogger('account-tree-controller');

/** Syncs names, flags and groups of one recovery phrase with the user storage. */
export async function syncWallet(
  context: BackupAndSyncContext,
  { id, metadata }: Pick<AccountWalletObject, 'id' | 'metadata'>,
): Promise<void> {
  const { controller, messenger } = context;
  const entropySource = metadata.entropy!.id;
  const { profileId } = await messenger.call('AuthenticationController:getSessionProfile', entropySource);
  const wallet = { id, entropySource, profileId };
  const [storedWallet, storedGroups] = await Promise.all([
    getWalletFromUserStorage(context, entropySource),
    getGroupsFromUserStorage(context, entropySource),
  ]);
  const olderGroups = storedWallet?.isLegacyAccountSyncingDisabled
    ? []
    : await performLegacyAccountSyncing(context, wallet);
  const groupIndices = storedGroups.map(({ groupIndex }) => groupIndex);
  const created = await createMissingGroups(context, wallet, groupIndices, BackupAndSyncAnalyticsEvent.GroupAdded);
  // The wallet can have been removed meanwhile. From here on everything is applied without waiting.
  if (!controller.state.accountTree.wallets[id]) return;

  const changes: SyncedMetadata = { wallet: {}, groups: new Map() };
  const isWalletOutdated = syncWalletMetadataAndCheckIfPushNeeded(context, wallet, storedWallet, changes);
  const outdated = new Set<AccountGroupId>();
  const stored = new Map([...olderGroups, ...storedGroups].map((group) => [group.groupIndex, group]));
  for (const group of Object.values(controller.state.accountTree.wallets[id].groups)) {
    const { groupIndex } = group.metadata.entropy!;
    const isNew = created.includes(group.id);
    const isOutdated = syncGroup(context, { ...wallet, groupId: group.id, isNew }, stored.get(groupIndex), changes);
    if (isOutdated || !groupIndices.includes(groupIndex)) outdated.add(group.id);
  }
  for (const groupId of controller.applySyncedMetadata(id, changes)) outdated.add(groupId);

  const { groups } = controller.state.accountTree.wallets[id];
  const records = [...outdated].map((groupId): UserStorageSyncedWalletGroup => {
    const { name, pinned, hidden } = controller.state.accountGroupsMetadata[groupId] ?? {};
    return { name, pinned, hidden, groupIndex: groups[groupId]!.metadata.entropy!.groupIndex };
  });
  await pushGroupsToUserStorage(context, entropySource, records);
  // Store the wallet last: its record marks the older records as migrated.
  if (isWalletOutdated) await pushWalletToUserStorage(context, wallet);
}

function syncWalletMetadataAndCheckIfPushNeeded(
  context: BackupAndSyncContext,
  { id, profileId }: SyncedWallet,
  stored: UserStorageSyncedWallet | undefined,
  changes: SyncedMetadata,
): boolean {
  if (!stored || Object.keys(stored).length === 0) {
    log(`Wallet ${id} did not exist in user storage, pushing to user storage...`);
    return true;
  }
  const isNameOutdated = compareAndSyncMetadata({
    context,
    local: context.controller.state.accountWalletsMetadata[id]?.name,
    stored: stored.name,
    isValid: (value) => typeof value === 'string',
    apply: (name) => {
      changes.wallet.name = name;
    },
    analytics: { action: BackupAndSyncAnalyticsEvent.WalletRenamed, profileId },
  });
  return isNameOutdated || !Object.hasOwn(stored, 'isLegacyAccountSyncingDisabled');
}

/** Syncs one group. Returns whether its stored copy is outdated. */
function syncGroup(
  context: BackupAndSyncContext,
  { groupId, profileId, isNew }: SyncedWallet & { groupId: AccountGroupId; isNew: boolean },
  stored: UserStorageSyncedWalletGroup | undefined,
  changes: SyncedMetadata,
): boolean {
  if (!stored) return true;
  // Ignore the defaults of a new group: the user has not chosen them.
  const local: AccountGroupMetadata = (!isNew && context.controller.state.accountGroupsMetadata[groupId]) || {};
  const applied: AccountGroupMetadata = {};
  changes.groups.set(groupId, applied);
  const { GroupRenamed, GroupPinnedStatusChanged, GroupHiddenStatusChanged } = BackupAndSyncAnalyticsEvent;
  const settle = <Field extends 'name' | 'pinned' | 'hidden'>(
    field: Field,
    type: string,
    action: BackupAndSyncAnalyticsEvent,
  ) =>
    compareAndSyncMetadata<string | boolean>({
      context,
      local: local[field],
      stored: stored[field],
      isValid: (value) => typeof value === type,
      apply: (value) => Object.assign(applied, { [field]: value }),
      analytics: { action, profileId },
    });
  return [
    settle('name', 'string', GroupRenamed),
    settle('pinned', 'boolean', GroupPinnedStatusChanged),
    settle('hidden', 'boolean', GroupHiddenStatusChanged),
  ].includes(true);
}
