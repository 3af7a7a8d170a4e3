import { toErrorMessage } from '@nembra/primitives';
import type { BackupAndSyncFeature } from '@nembra/profile-sync-controller';
import { useState } from 'react';
import { setIsBackupAndSyncFeatureEnabled as changeFeature } from '~/actions/identity';

/** Changes a switch of backup and sync. `error` says why the last change has failed. */
export function useBackupAndSync() {
  const [error, setError] = useState<string>();
  return {
    error,
    async setIsBackupAndSyncFeatureEnabled(feature: BackupAndSyncFeature, enabled: boolean): Promise<void> {
      setError(undefined);
      setError(await changeFeature(feature, enabled).catch(toErrorMessage));
    },
  };
}
