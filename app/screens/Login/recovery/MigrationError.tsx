/*
 * Shows a warning whose wording depends on the `isDamage` route parameter, with a failed update as
 * the default. Its one button clears the stored flag and then starts navigation afresh at the
 * login.
 */
import { NoticeAction, NoticeScreen } from '~/components/UI/NoticeScreen';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { fileStorage } from '~/platform/file-storage';
import { MIGRATION_ERROR_HAPPENED } from '~/store/migrations';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';

/** Reports once that some stored data were lost, in a failed update or because a file was damaged. */
export function MigrationError() {
  const { isDamage = false } = useParams<{ isDamage?: boolean }>();
  return (
    <NoticeScreen
      severity="warning"
      title={strings(isDamage ? 'restore_wallet.damaged_title' : 'restore_wallet.migration_title')}
      description={strings(isDamage ? 'restore_wallet.damaged_description' : 'restore_wallet.migration_description')}
    >
      <NoticeAction label={strings('restore_wallet.restored_action')} onPress={goOn} />
    </NoticeScreen>
  );
}

/**
 * Waits for the removal to settle before leaving. A failed removal is only logged, because the
 * user must still get past this notice to the login.
 */
async function goOn(): Promise<void> {
  await fileStorage
    .remove(MIGRATION_ERROR_HAPPENED)
    .catch((error) => AppLogger.error(error, 'Failed to clear migration error flag'));
  NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
}
