import type { AreaRoutes } from './AreaRoutes';

const names = {
  ACCOUNTS_MENU: 'AccountsMenu',
  SETTINGS_VIEW: 'SettingsView',
  SETTINGS: {
    ROOT: 'SettingsRoot',
    COMPONENT_GALLERY: 'SettingsComponentGallery',
    SECURITY_SETTINGS: 'SettingsSecuritySettings',
    CHANGE_PASSWORD: 'SettingsChangePassword',
    REVEAL_PRIVATE_CREDENTIAL: 'SettingsRevealPrivateCredential',
    GENERAL_SETTINGS: 'SettingsGeneralSettings',
    BACKUP_AND_SYNC: 'SettingsBackupAndSync',
    CONTACTS: 'SettingsContacts',
    CONTACT_FORM: 'ContactForm',
    CONNECTED_APPS: 'SettingsConnectedApps',
    PERMISSIONS: 'SettingsPermissions',
    ABOUT: 'SettingsAbout',
    EXPERIMENTAL: 'SettingsExperimental',
    FEATURE_FLAG_OVERRIDE: 'SettingsFeatureFlagOverride',
    AES_CRYPTO_TEST_FORM: 'SettingsAesCryptoTestForm',
    DEVELOPER_OPTIONS: 'SettingsDeveloperOptions',
  },
  SHEET: {
    BASIC_FUNCTIONALITY: 'SheetBasicFunctionality',
    CONFIRM_TURN_ON_BACKUP_AND_SYNC: 'SheetConfirmTurnOnBackupAndSync',
    DATA_COLLECTION: 'SheetDataCollection',
  },
} as const;

const literals = ['AdvancedSettings'] as const;

export type ContactFormParams = {
  mode: 'add' | 'edit';
  /** The contact to show, or the initial values of a new one. */
  address?: string;
  /** A hex id. An address can be saved on several networks. */
  chainId?: string;
  onDelete?: () => void;
};

export type ConfirmTurnOnBackupAndSyncParams = {
  enableBackupAndSync: () => Promise<void>;
  trackEnableBackupAndSyncEvent: () => void;
};

type Params = {
  /** `passwordKey` is the key of the present password in the secret handover. */
  [names.SETTINGS.CHANGE_PASSWORD]: { passwordKey?: string } | undefined;
  [names.SETTINGS.SECURITY_SETTINGS]: { scrollToSection?: 'kestlytics' | 'data-collection' } | undefined;
  [names.SETTINGS.REVEAL_PRIVATE_CREDENTIAL]: { keyringId?: string; shouldUpdateNav?: boolean } | undefined;
  [names.SETTINGS.CONTACT_FORM]: ContactFormParams;
  [names.SHEET.CONFIRM_TURN_ON_BACKUP_AND_SYNC]: ConfirmTurnOnBackupAndSyncParams;
  /** `caller` is the screen with the setting that requires basic functionality. */
  [names.SHEET.BASIC_FUNCTIONALITY]: { caller?: string } | undefined;
  AdvancedSettings: { scrollToBottom?: boolean } | undefined;
};

export const settingsRouteNames: AreaRoutes<typeof names, Params, typeof literals> = { names, literals };
