import { useSelector } from 'react-redux';
import { setIsConnectionRemoved } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/**
 * Shown after the wallet's keys on this phone were replaced by those of the backup. This happens after many changes of
 * the password on other phones, and when the keys were damaged.
 */
export const restoredFromBackupSheet = {
  useIsDue: (): boolean => useSelector((state: RootState) => state.user.isConnectionRemoved),
  open(navigate: NavigationReference['navigate']) {
    ReduxService.store.dispatch(setIsConnectionRemoved(false));
    navigateToSuccessErrorSheet(
      { navigate },
      {
        type: 'success',
        title: strings('login.restored_from_backup_title'),
        description: strings('login.restored_from_backup_content'),
        primaryButtonLabel: strings('login.restored_from_backup_button'),
        closeOnPrimaryButtonPress: true,
      },
    );
  },
};
