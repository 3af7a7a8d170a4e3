import type { AccountTreeControllerMessenger } from '../AccountTreeController';
import type { AccountGroupId, AccountTreeControllerState, AccountWalletId } from '../types';
import { type BackupAndSyncAction, type BackupAndSyncEventProperties, formatAnalyticsEvent } from './analytics';
import type { SyncedMetadata } from './applySyncedMetadata';

export type BackupAndSyncConfig = { onBackupAndSyncEvent?(event: BackupAndSyncEventProperties): void };

/** What a pass needs of the tree. */
export type SyncedTree = {
  readonly state: AccountTreeControllerState;
  /** Gives the groups whose name had to be changed, because another one of the wallet has it. */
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
        // Nobody's names wait for a counter.
      }
    },
  };
}
