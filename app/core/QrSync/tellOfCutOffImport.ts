import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';

/** Shown until the user has read it: a user who believes that all wallets have arrived may wipe the other device. */
export function tellOfCutOffImport(): void {
  const { QrSyncController } = EngineHolder.context;
  if (!QrSyncController.state.isImporting) return;
  const forget = () => QrSyncController.forgetCutOffImport();
  showAlert({
    title: strings('app_settings.add_device.cut_off_title'),
    message: strings('app_settings.add_device.cut_off_message', {
      setting: strings('app_settings.add_device.row_title'),
    }),
    buttons: [{ text: strings('app_settings.add_device.import_failed_button'), onPress: forget }],
    cancelable: false,
  });
}
