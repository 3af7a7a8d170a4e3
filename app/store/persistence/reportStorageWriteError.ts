import { toErrorMessage } from '@nembra/primitives';
import { showAlert } from '~/actions/alert';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { isDiskSpaceMessage } from '~/util/errorReports/diskSpaceSentry';
import { AppLogger } from '~/util/logger';

let alertShown = false;
let diskFullReported = false;

export type StorageWriteErrorContext = { message: string; key: string; source?: string };

export function isDiskSpaceError(error: unknown): boolean {
  const message = toErrorMessage(error);
  return isDiskSpaceMessage(message);
}

/** Reports a failed write. A full disk makes all writes fail, so it is reported once, and shown to the user. */
export function reportStorageWriteError(error: unknown, { message, key, source }: StorageWriteErrorContext): void {
  if (!isDiskSpaceError(error)) {
    AppLogger.error(error, message);
    return;
  }
  alertOnce();
  if (diskFullReported) return;
  diskFullReported = true;
  AppLogger.error(error, {
    message: 'Device storage full — persist writes failing',
    tags: { error_category: 'disk_full', ...(source && { storage_source: source }) },
    extras: { key, message },
  });
}

export function resetDiskSpaceErrorSessionStateForTesting(): void {
  alertShown = false;
  diskFullReported = false;
}

function alertOnce(): void {
  if (alertShown) return;
  alertShown = true;
  try {
    const data = { msg: strings('storage.device_full_alert') };
    ReduxService.store.dispatch(showAlert({ isVisible: true, autodismiss: null, content: 'storage-full-alert', data }));
  } catch {
    // Before the store exists, the user can't be told. The error is reported anyway.
  }
}
