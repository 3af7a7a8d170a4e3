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

/** There is nobody yet who would delete what was collected: it always fails, and says so. */
export async function createDataDeletionTask(): Promise<{ status: DataDeleteResponseStatus; error?: string }> {
  return { status: DataDeleteResponseStatus.error, error: 'Segment API source ID or endpoint not found' };
}

/** When deletion was last asked for, if ever. How far it has come is not known. */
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

/** Both are known once `checkDataDeleteStatus` has answered. */
export const getDeleteRegulationCreationDate = (): string | undefined => lastRequest.date;
export const getDeleteRegulationId = (): string | undefined => lastRequest.id;
