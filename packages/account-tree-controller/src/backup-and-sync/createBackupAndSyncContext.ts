import type { AccountTreeControllerMessenger } from '../AccountTreeController';
import type { AccountGroupId, AccountTreeControllerState, AccountWalletId } from '../types';
import { type BackupAndSyncAction, type BackupAndSyncEventProperties, formatAnalyticsEvent } from './analytics';
import type { SyncedMetadata } from './applySyncedMetadata';

export type BackupAndSyncConfig = { onBackupAndSyncEvent?(event: BackupAndSyncEventProperties): void };

/** The parts of the tree controller that a sync needs. */
export type SyncedTree = {
  readonly state: AccountTreeControllerState;
  /** Returns the groups that were renamed because another group has their name. */
  applySyncedMetadata(walletId: AccountWalletId, metadata: SyncedMetadata): AccountGroupId[];
};

export type BackupAndSyncContext = {
  controller: SyncedTree;
  messenger: AccountTreeControllerMessenger;
  emitAnalyticsEventFn(action: BackupAndSyncAction): void;
};

export function createBackupAndSyncContext({
  backupAndSync,
  ...context
}: {
  backupAndSync: BackupAndSyncConfig;
  controller: SyncedTree;
  messenger: AccountTreeControllerMessenger;
}): BackupAndSyncContext {
  return {
    ...context,
    emitAnalyticsEventFn(action) {
      try {
        backupAndSync.onBackupAndSyncEvent?.(formatAnalyticsEvent(action));
      } catch {
        // A failed analytics event must not stop the sync.
      }
    },
  };
}
