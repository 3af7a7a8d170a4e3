import type { remoteAppsTexts } from '~/locales/en/remote_apps';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';

export type ConnectionFailure = Exclude<keyof (typeof remoteAppsTexts)['failed'], 'title'>;

/** Explains why an app was not connected. */
export function tellOfFailure(cause: ConnectionFailure): void {
  showAlert({ title: strings('remote_apps.failed.title'), message: strings(`remote_apps.failed.${cause}`) });
}
