import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { getVaultFromBackup } from '~/core/BackupVault';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createRestoreWalletNavDetailsNested } from '~/screens/Login';
import { AppLogger } from '~/util/logger';
import { hasVault } from '../setUpWallet';

/** A phone whose files are lost looks new. Its vault may still be in the backup, which a new wallet would overwrite. */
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
