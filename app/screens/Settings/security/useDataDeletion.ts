import { useState } from 'react';
import { DataDeleteStatus, useAnalytics } from '~/util/analytics';

const UNDER_WAY: readonly DataDeleteStatus[] = [
  DataDeleteStatus.initialized,
  DataDeleteStatus.running,
  DataDeleteStatus.finished,
];

/** The functions for deleting collected data, as one stable object. */
export const useAnalyticsDataDeletion = (): Pick<
  ReturnType<typeof useAnalytics>,
  'createDataDeletionTask' | 'checkDataDeleteStatus' | 'getDeleteRegulationCreationDate' | 'getDeleteRegulationId'
> => useAnalytics();

/** The status of the last deletion request, and whether new data have been collected since. */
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
