import { DeviceEventEmitter } from 'react-native';
import { finishQrSync } from '~/core/QrSync';
import { strings } from '~/locales/i18n';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { navigateToSuccessErrorSheet } from '~/util/navigation/successErrorSheet';

/** Event that makes the open add-device screen start again. */
export const ADD_DEVICE_RESET_TO_INSTRUCTIONS_EVENT = 'addDeviceResetToInstructions';

type Navigation = Pick<NavigationReference, 'navigate'>;

export function showAddDeviceVerificationSheet(navigation: Navigation): void {
  navigation.navigate(RouteNames.SHEET.ADD_DEVICE_VERIFICATION_CODE);
}

/** Says that the other device has cancelled, with its message if it sent one. */
export function showExtensionCancelledErrorSheet(
  navigation: Navigation,
  { errorMessage }: { errorMessage?: string } = {},
): void {
  let isReset = false;
  const reset = () => {
    if (isReset) return;
    isReset = true;
    DeviceEventEmitter.emit(ADD_DEVICE_RESET_TO_INSTRUCTIONS_EVENT);
  };
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('app_settings.add_device.extension_cancelled_title'),
    description: errorMessage?.trim() || strings('app_settings.add_device.extension_cancelled_description'),
    descriptionAlign: 'center',
    primaryButtonLabel: strings('app_settings.add_device.extension_cancelled_button'),
    closeOnPrimaryButtonPress: true,
    onClose: reset,
    onPrimaryButtonPress: reset,
  });
}

export function showImportFailedSheet(navigation: Navigation): void {
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('app_settings.add_device.import_failed_title'),
    description: strings('app_settings.add_device.import_failed_description'),
    descriptionAlign: 'center',
    primaryButtonLabel: strings('app_settings.add_device.import_failed_button'),
    closeOnPrimaryButtonPress: true,
  });
}

/** Names the recovery phrases that were not imported, because their first accounts are already in the wallet. */
export function showRefusedWalletsSheet(navigation: Navigation, names: string[]): void {
  navigateToSuccessErrorSheet(navigation, {
    type: 'error',
    title: strings('app_settings.add_device.blocked'),
    description: strings('app_settings.add_device.blocked_description', { name: names.join(', ') }),
    descriptionAlign: 'center',
    primaryButtonLabel: strings('app_settings.add_device.import_failed_button'),
    closeOnPrimaryButtonPress: true,
  });
}

/** Asks for a backup of imported recovery phrases, because they may never have been written down. */
export function showUnsavedPhrasesSheet(): void {
  const { navigation } = NavigationHolder;
  if (!navigation) return;
  navigateToSuccessErrorSheet(navigation, {
    type: 'success',
    title: strings('app_settings.add_device.imported'),
    description: strings('protect_your_wallet.description'),
    primaryButtonLabel: strings('protect_your_wallet.back_up'),
    secondaryButtonLabel: strings('app_settings.add_device.already_synced_button'),
    closeOnPrimaryButtonPress: true,
    onPrimaryButtonPress: () => navigation.navigate(RouteNames.SETTINGS.REVEAL_PRIVATE_CREDENTIAL),
  });
}

export function showAlreadySyncedSheet(navigation: Navigation): void {
  navigateToSuccessErrorSheet(navigation, {
    type: 'success',
    title: strings('app_settings.add_device.already_synced_title'),
    description: strings('app_settings.add_device.already_synced_description'),
    descriptionAlign: 'center',
    primaryButtonLabel: strings('app_settings.add_device.already_synced_button'),
    closeOnPrimaryButtonPress: true,
  });
}

/** Fetches the names of the imported wallets in the background. */
export function startExistingUserQrMetadataProvisioning(source: string): void {
  void finishQrSync(source);
}

/** On a new phone the user chooses a password next. */
export function navigateToQrSyncImport(navigation: Navigation): void {
  navigation.navigate(
    RouteNames.ONBOARDING.IMPORT_FROM_SECRET_RECOVERY_PHRASE,
    { initialStep: 1, qrSyncImport: true },
    { pop: true },
  );
}
