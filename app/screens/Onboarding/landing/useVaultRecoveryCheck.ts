import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { getVaultFromBackup } from '~/core/BackupVault';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createRestoreWalletNavDetailsNested } from '~/screens/Login';
import { AppLogger } from '~/util/logger';
import { hasVault } from '../setUpWallet';

/** Looks for a vault backup: a phone whose files were lost looks new, and a new wallet would overwrite the backup. */
export function useVaultRecoveryCheck({ enabled }: { enabled: boolean }): void {
  const navigation = useNavigation<NavigationReference>();
  useEffect(() => {
    if (!enabled) return;
    let isMounted = true;
    const [name, params] = createRestoreWalletNavDetailsNested();
    getVaultFromBackup()
      .then(({ success }) => {
        if (isMounted && success && !hasVault()) navigation.reset({ routes: [{ name, params }] });
      })
      .catch((error) => AppLogger.error(error, 'Failed to check for migration failure and vault backup'));
    return () => {
      isMounted = false;
    };
  }, [enabled, navigation]);
}
