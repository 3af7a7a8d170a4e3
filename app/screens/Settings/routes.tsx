import { MOXELS_SCREENS } from '~/components/UI/Moxels/routes';
import { RouteNames } from '~/navigation/routes';
import { DEVELOPER_SCREENS } from '~/screens/developer/routes';
import { ConnectedApps, ConnectedSites } from '~/screens/Permissions';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { AboutNembra } from './about/AboutNembra';
import { AdvancedSettings } from './advanced/AdvancedSettings';
import { BackupAndSyncSettings } from './backup/BackupAndSyncSettings';
import { ConfirmTurnOnBackupAndSyncSheet } from './backup/ConfirmTurnOnBackupAndSyncSheet';
import { ExperimentalSettings } from './experimental/ExperimentalSettings';
import { GeneralSettings } from './general/GeneralSettings';
import { NotificationSettingsSection } from './notifications/NotificationSettingsSection';
import { NotificationsSettings } from './notifications/NotificationsSettings';
import { SettingsIndex } from './SettingsIndex';
import { BasicFunctionalitySheet } from './security/BasicFunctionalitySheet';
import { ChangePassword } from './security/ChangePassword';
import { DataCollectionSheet } from './security/DataCollectionSheet';
import { SecuritySettings } from './security/SecuritySettings';

/** The settings index and its pages. From other screens, open a page with `navigate(SETTINGS_VIEW, { screen })`. */
export const SettingsFlow = createStack({
  [RouteNames.SETTINGS.ROOT]: { getComponent: () => SettingsIndex },
  [RouteNames.SETTINGS.GENERAL_SETTINGS]: { getComponent: () => GeneralSettings },
  [RouteNames.SETTINGS.SECURITY_SETTINGS]: { getComponent: () => SecuritySettings },
  [RouteNames.SETTINGS.CHANGE_PASSWORD]: { getComponent: () => ChangePassword },
  [RouteNames.SETTINGS.BACKUP_AND_SYNC]: { getComponent: () => BackupAndSyncSettings },
  [RouteNames.SETTINGS.CONNECTED_APPS]: { getComponent: () => ConnectedApps },
  [RouteNames.SETTINGS.PERMISSIONS]: { getComponent: () => ConnectedSites },
  [RouteNames.SETTINGS.ABOUT]: { getComponent: () => AboutNembra },
  [RouteNames.SETTINGS.EXPERIMENTAL]: { getComponent: () => ExperimentalSettings },
  [RouteNames.SETTINGS.NOTIFICATIONS]: { getComponent: () => NotificationsSettings },
  [RouteNames.SETTINGS.NOTIFICATION_SETTINGS_SECTION]: { getComponent: () => NotificationSettingsSection },
  AdvancedSettings: { getComponent: () => AdvancedSettings },
  ...MOXELS_SCREENS,
  ...DEVELOPER_SCREENS,
});

/** Sheets that any screen may open. */
export const SETTINGS_SHEETS: ScreenTable = {
  [RouteNames.SHEET.BASIC_FUNCTIONALITY]: { getComponent: () => BasicFunctionalitySheet },
  [RouteNames.SHEET.DATA_COLLECTION]: { getComponent: () => DataCollectionSheet },
  [RouteNames.SHEET.CONFIRM_TURN_ON_BACKUP_AND_SYNC]: { getComponent: () => ConfirmTurnOnBackupAndSyncSheet },
};
