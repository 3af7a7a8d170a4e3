import type { ErrorReport } from './types';

const DISK_SPACE_PATTERNS = [
  /out of space/i,
  /no space left on device/i,
  /NSCocoaErrorDomain Code=640/i,
  /NSPOSIXErrorDomain Code=28/i,
];

export function isDiskSpaceMessage(message: string): boolean {
  return DISK_SPACE_PATTERNS.some((pattern) => pattern.test(message));
}

export function isDiskSpaceSentryReport(report: ErrorReport): boolean {
  return messagesOf(report).some(isDiskSpaceMessage);
}

/**
 * Groups the reports of a full storage by the key that could not be stored, since every phone words the error
 * differently.
 */
export function groupDiskSpaceSentryReport(report: ErrorReport): void {
  const storageKey = findStorageKey(messagesOf(report)[0] ?? '');
  const message = `Device storage full: failed to persist ${storageKey}`;
  if (typeof report.message === 'string') report.message = message;
  for (const exception of report.exception?.values ?? []) {
    if (typeof exception.value === 'string') exception.value = message;
  }
  report.fingerprint = ['disk-space-full', storageKey];
  report.tags = { ...report.tags, error_category: 'disk_full', persist_key: storageKey };
}

function findStorageKey(message: string): string {
  const [, controllerKey] = /Failed to set item for (persist:\S*)/.exec(message) ?? [];
  if (controllerKey) return controllerKey;
  const [, fileName] = /persistStore\/persist-([^\s'"]*)/.exec(message) ?? [];
  if (fileName !== undefined) return `persist:${fileName}`;
  if (/browser[-_ ]?(tab[-_ ]?)?screenshot/i.test(message)) return 'browser_screenshot';
  return message.includes('storageService-') ? 'moxel_storage' : 'unknown';
}

function messagesOf({ message, exception }: ErrorReport): string[] {
  const values = exception?.values?.map(({ value }) => value) ?? [];
  return [message, ...values].filter((text) => typeof text === 'string');
}
