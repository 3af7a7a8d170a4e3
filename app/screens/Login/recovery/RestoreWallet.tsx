/*
 * Runs the restoration from the backup when the user presses the button, then replaces itself with
 * the screen for success or for failure.
 */
import { Button, ButtonSize } from '@nembra/design-system';
import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { NoticeScreen } from '~/components/UI/NoticeScreen';
import { EngineService } from '~/core/EngineService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';

const { WALLET_RESTORED, WALLET_RESET_NEEDED } = RouteNames.VAULT_RECOVERY;

/** Offers to replace a damaged vault with its backup. */
export function RestoreWallet() {
  const navigation = useNavigation();
  const [isRestoring, setIsRestoring] = useState(false);

  async function restore(): Promise<void> {
    setIsRestoring(true);
    // A rejection becomes the same `success: false` as a reported failure, so both lead to the
    // reset screen and the button cannot stay loading forever.
    const result = await EngineService.initializeVaultFromBackup().catch((error) => {
      AppLogger.error(error, 'The backup of the vault could not be read');
      return { success: false };
    });
    // Replacing keeps the back gesture from returning to this step, and is why `isRestoring` is
    // never set back to false.
    navigation.dispatch(StackActions.replace(result.success ? WALLET_RESTORED : WALLET_RESET_NEEDED));
  }

  return (
    <NoticeScreen
      severity="warning"
      title={strings('restore_wallet.needed_title')}
      description={strings('restore_wallet.needed_description')}
    >
      <Button size={ButtonSize.Lg} isFullWidth isLoading={isRestoring} onPress={restore}>
        {strings('restore_wallet.needed_action')}
      </Button>
    </NoticeScreen>
  );
}
