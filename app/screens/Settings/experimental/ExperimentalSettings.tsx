/*
 * Offers a link to the connected apps and a button that exports the recorded performance
 * measurements. The link navigates by its route target, while the button starts an asynchronous
 * export whose failure is handled here.
 */
import { Button } from '@nembra/design-system';
import { DestinationRow } from '~/components/UI/DestinationRow';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { Setting } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { ExperimentalSelectorsIDs as ids } from '../testIds';
import { exportPerformanceMetrics } from './exportPerformanceMetrics';

/** Tools for finding out why the app is slow, and the connected apps on other devices. */
export function ExperimentalSettings() {
  // Nothing awaits the press handler, so a rejection is caught and logged here; without the catch
  // it would be an unhandled one. This covers building the file as well as sharing it, since an
  // async function turns a throw into a rejection.
  const exportMetrics = () =>
    exportPerformanceMetrics().catch((error) => AppLogger.log('The measured steps were not shared', error));
  // DestinationRow takes text keys for its label and description, while Setting takes finished
  // texts, so only the latter go through strings here.
  return (
    <SettingsPage
      title={strings('app_settings.experimental_title')}
      testID={ids.CONTAINER}
      backButtonTestID={ids.EXPERIMENTAL_SETTINGS_BACK_BUTTON}
    >
      <DestinationRow
        label="remote_apps.title"
        description="remote_apps.description"
        iconName="Connect"
        target={[RouteNames.SETTINGS.CONNECTED_APPS]}
        testID={ids.WALLET_CONNECT_SESSIONS_HEADER}
      />
      <Setting title={strings('app_settings.metrics_title')} description={strings('app_settings.metrics_description')}>
        <Button isFullWidth variant="secondary" size="md" onPress={exportMetrics} testID={ids.EXPORT_BUTTON}>
          {strings('app_settings.metrics_export')}
        </Button>
      </Setting>
    </SettingsPage>
  );
}
