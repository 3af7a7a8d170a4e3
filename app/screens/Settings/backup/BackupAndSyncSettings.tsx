/*
 * Puts the main backup switch above the switches for the single features. The two parts share
 * state through the same toggle hook and the same loading flag, not through props, so turning the
 * main switch off is enough to disable the feature rows.
 */
import { SectionDivider } from '@nembra/design-system';
import { useSelector } from 'react-redux';
import { type BackupAndSyncToggleOptions, useBackupAndSyncToggle } from '~/components/UI/BackupAndSync';
import { strings } from '~/locales/i18n';
import { selectIsBackupAndSyncUpdateLoading } from '~/selectors/identity';
import { SecurityOptionToggle } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { BACKUP_AND_SYNC_TOGGLE_TEST_IDS, BackupAndSyncSettingsSelectorsIDs as ids } from '../testIds';
import { BackupAndSyncFeaturesToggles } from './BackupAndSyncFeaturesToggles';
import { SwitchLoadingModal } from './SwitchLoadingModal';

/** Settings for the data that are synced to the user's other phones. */
export function BackupAndSyncSettings() {
  return (
    <SettingsPage title={strings('backupAndSync.title')} testID={ids.SAFE_AREA} backButtonTestID={ids.HEADER}>
      <BackupAndSyncToggle />
      <SectionDivider />
      <BackupAndSyncFeaturesToggles />
    </SettingsPage>
  );
}

/**
 * Rendered without props above, so the hook then gets an empty options object.
 */
function BackupAndSyncToggle(props: BackupAndSyncToggleOptions) {
  const { isOn, toggle, error } = useBackupAndSyncToggle(props);
  // This is the one modal on the page that shows progress. The feature rows pass false for
  // loading, so that the shared flag does not open several sheets at once.
  return (
    <>
      <SecurityOptionToggle
        switchTestID={BACKUP_AND_SYNC_TOGGLE_TEST_IDS.TOGGLE}
        title={strings('backupAndSync.enable.title')}
        description={strings('backupAndSync.enable.description')}
        value={isOn}
        onOptionUpdated={toggle}
      />
      <SwitchLoadingModal
        loading={useSelector(selectIsBackupAndSyncUpdateLoading)}
        loadingText={strings('backupAndSync.updating')}
        error={error && strings('backupAndSync.failed')}
      />
    </>
  );
}
