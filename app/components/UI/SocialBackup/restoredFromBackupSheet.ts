import { useSelector } from 'react-redux';
import { setIsConnectionRemoved } from '~/actions/user';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { RootState } from '~/store/types';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/** After so many changes of the password that this phone's own keys were replaced by those of the backup. */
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
