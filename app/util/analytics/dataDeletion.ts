import { AppLogger } from '~/util/logger';
import { KeyValueStorage, StorageKeyNames } from '~/util/storage';

export const DataDeleteStatus = {
  unknown: 'UNKNOWN',
  initialized: 'INITIALIZED',
  running: 'RUNNING',
  finished: 'FINISHED',
} as const;
export type DataDeleteStatus = (typeof DataDeleteStatus)[keyof typeof DataDeleteStatus];

export const DataDeleteResponseStatus = { ok: 'ok', error: 'error' } as const;
export type DataDeleteResponseStatus = (typeof DataDeleteResponseStatus)[keyof typeof DataDeleteResponseStatus];

let lastRequest: { id?: string; date?: string } = {};

/** Always returns an error: there is no service yet that deletes the collected data. */
export async function createDataDeletionTask(): Promise<{ status: DataDeleteResponseStatus; error?: string }> {
  return { status: DataDeleteResponseStatus.error, error: 'Segment API source ID or endpoint not found' };
}

/** The date of the user's last deletion request, if any. Its status is always unknown. */
export async function checkDataDeleteStatus(): Promise<{
  deletionRequestDate?: string;
  dataDeletionRequestStatus: DataDeleteStatus;
}> {
  try {
    const [id, date] = await Promise.all([
      KeyValueStorage.getItem(StorageKeyNames.KESTLYTICS_DELETION_REGULATION_ID),
      KeyValueStorage.getItem(StorageKeyNames.ANALYTICS_DATA_DELETION_DATE),
    ]);
    lastRequest = { id, date };
  } catch (error) {
    AppLogger.log('Error checkDataDeleteStatus - failed to load cache', error);
  }
  return {
    deletionRequestDate: lastRequest.id ? lastRequest.date : undefined,
    dataDeletionRequestStatus: DataDeleteStatus.unknown,
  };
}

/** Both values are undefined until `checkDataDeleteStatus` has resolved. */
export const getDeleteRegulationCreationDate = (): string | undefined => lastRequest.date;
export const getDeleteRegulationId = (): string | undefined => lastRequest.id;
