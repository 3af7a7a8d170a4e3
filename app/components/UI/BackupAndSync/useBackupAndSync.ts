import { toErrorMessage } from '@nembra/primitives';
import type { BackupAndSyncFeature } from '@nembra/profile-sync-controller';
import { useState } from 'react';
import { setIsBackupAndSyncFeatureEnabled as changeFeature } from '~/actions/identity';

/** Changes a backup and sync setting. `error` explains why the last change failed. */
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
