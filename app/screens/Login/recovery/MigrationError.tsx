import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import { MIGRATION_ERROR_HAPPENED } from '~/store/migrations';
import { AppLogger } from '~/util/logger';

/** Tells, once, that an update could not take over all that was stored. */
export function MigrationError() {
  return (
    <NoticeScreen
      severity="warning"
      title={strings('restore_wallet.migration_title')}
      description={strings('restore_wallet.migration_description')}
    >
      <NoticeAction label={strings('restore_wallet.restored_action')} onPress={goOn} />
    </NoticeScreen>
  );
}

async function goOn(): Promise<void> {
  await fileStorage
    .remove(MIGRATION_ERROR_HAPPENED)
    .catch((error) => AppLogger.error(error, 'Failed to clear migration error flag'));
  NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
}
