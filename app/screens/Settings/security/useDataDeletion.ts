import { useState } from 'react';
import { DataDeleteStatus, useAnalytics } from '~/util/analytics';

const UNDER_WAY: readonly DataDeleteStatus[] = [
  DataDeleteStatus.initialized,
  DataDeleteStatus.running,
  DataDeleteStatus.finished,
];

/** The operations on what was collected: always the same record. */
export const useAnalyticsDataDeletion = (): Pick<
  ReturnType<typeof useAnalytics>,
  'createDataDeletionTask' | 'checkDataDeleteStatus' | 'getDeleteRegulationCreationDate' | 'getDeleteRegulationId'
> => useAnalytics();

/** How far the last deletion has come, and whether there is anything to delete since. */
export function useDataDeletion() {
  const [deletionTaskStatus, setDataDeletionTaskStatus] = useState<DataDeleteStatus>(DataDeleteStatus.unknown);
  const [trackedSinceDeletion, setDataTrackedSinceLastDeletion] = useState(false);
  const [deletionTaskDate, setDeletionTaskDate] = useState<string>();
  return {
    isDataDeletionAvailable: () => trackedSinceDeletion || !UNDER_WAY.includes(deletionTaskStatus),
    deletionTaskDate,
    setDataDeletionTaskStatus,
    setDeletionTaskDate,
    setDataTrackedSinceLastDeletion,
  };
}
