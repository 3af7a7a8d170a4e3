import type { Destination } from '~/components/UI/DestinationRow';
import { HelpLinks } from '~/constants/urls';
import { RouteNames } from '~/navigation/routes';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectIsNotificationsFeatureEnabled } from '~/selectors/notificationServices';
import { selectAddDeviceSyncEnabled } from '~/selectors/qrSyncController';
import { askToLock } from './askToLock';
import { openSupport } from './openSupport';
import { SettingsViewSelectorsIDs as IDs } from './testIds';

const { RAMP } = RouteNames;

/** The rows of the settings index, in order. A new page adds its row here and its screen to `routes.tsx`. */
export const SETTINGS_ROWS: readonly Destination[] = [
  {
    label: 'app_settings.general_title',
    description: 'app_settings.general_desc',
    iconName: 'Customize',
    target: [RouteNames.SETTINGS.GENERAL_SETTINGS],
    testID: IDs.GENERAL,
  },
  {
    label: 'app_settings.security_title',
    description: 'app_settings.security_desc',
    iconName: 'SecurityTick',
    target: [RouteNames.SETTINGS.SECURITY_SETTINGS],
    testID: IDs.SECURITY,
  },
  {
    label: 'permissions.sites_title',
    description: 'permissions.sites_description',
    iconName: 'Connect',
    target: [RouteNames.SETTINGS.PERMISSIONS],
    testID: IDs.PERMISSIONS,
  },
  {
    label: 'app_settings.contacts_title',
    description: 'app_settings.contacts_desc',
    iconName: 'Contact',
    target: [RouteNames.SETTINGS.CONTACTS],
    testID: IDs.CONTACTS,
  },
  {
    label: 'notifications.title',
    description: 'app_settings.notifications_desc',
    iconName: 'Notification',
    target: [RouteNames.SETTINGS.NOTIFICATIONS],
    testID: IDs.NOTIFICATIONS,
    selectIsVisible: selectIsNotificationsFeatureEnabled,
  },
  {
    label: 'fiat_on_ramp.region',
    description: 'app_settings.fiat_on_ramp.region_description',
    iconName: 'Location',
    target: [RAMP.TOKEN_SELECTION, { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.REGION_SELECTOR } }],
    testID: IDs.REGION,
  },
  {
    label: 'app_settings.fiat_on_ramp.title',
    description: 'app_settings.fiat_on_ramp.description',
    iconName: 'Card',
    target: [RAMP.SETTINGS],
    testID: IDs.ON_RAMP,
  },
  {
    label: 'backupAndSync.title',
    description: 'backupAndSync.description',
    iconName: 'Refresh',
    target: [RouteNames.SETTINGS.BACKUP_AND_SYNC],
    testID: IDs.BACKUP_AND_SYNC,
  },
  {
    label: 'app_settings.add_device.row_title',
    description: 'app_settings.add_device.row_description',
    iconName: 'Scan',
    target: ['AddDeviceToWallet'],
    testID: IDs.ADD_DEVICE,
    selectIsVisible: selectAddDeviceSyncEnabled,
  },
  {
    label: 'moxels.title',
    description: 'moxels.settings_description',
    iconName: 'Apps',
    target: [RouteNames.MOXELS.MOXELS_SETTINGS_LIST],
    testID: IDs.MOXELS,
  },
  {
    label: 'app_settings.advanced_title',
    description: 'app_settings.advanced_desc',
    iconName: 'Speedometer',
    target: ['AdvancedSettings'],
    testID: IDs.ADVANCED,
  },
  {
    label: 'app_settings.experimental_title',
    description: 'app_settings.experimental_desc',
    iconName: 'Lightbulb',
    target: [RouteNames.SETTINGS.EXPERIMENTAL],
    testID: IDs.EXPERIMENTAL,
  },
  {
    label: 'about.title',
    description: 'about.description',
    iconName: 'Info',
    target: [RouteNames.SETTINGS.ABOUT],
    testID: IDs.ABOUT_NEMBRA,
  },
  {
    label: 'about.request_feature',
    iconName: 'Megaphone',
    target: createWebviewNavDetails({ url: HelpLinks.FEATURE_REQUEST }),
    testID: IDs.REQUEST,
  },
  {
    label: 'app_settings.contact_support',
    iconName: 'Help',
    target: createWebviewNavDetails({ url: HelpLinks.SUPPORT }),
    open: openSupport,
    testID: IDs.CONTACT,
  },
  {
    label: 'drawer.lock',
    iconName: 'Lock',
    target: [RouteNames.ONBOARDING.LOGIN],
    open: askToLock,
    testID: IDs.LOCK,
  },
];
