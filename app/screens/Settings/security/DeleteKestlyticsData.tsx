/*
 * Lets the user request the deletion of collected usage data and shows the date of the last
 * request. The date, the status and the mark for data tracked since then live in the shared
 * deletion state, which also decides whether the button can be pressed. That state is refreshed
 * from the deletion service when the section appears and again after an accepted request.
 */
import { Button, toast } from '@nembra/design-system';
import { useEffect, useEffectEvent, useState } from 'react';
import { strings } from '~/locales/i18n';
import { showAlert } from '~/util/alert';
import { DataDeleteResponseStatus } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { Setting } from '../controls/Setting';
import { openSupport } from '../openSupport';
import { SecurityPrivacyViewSelectorsIDs as ids } from '../testIds';
import { useAnalyticsDataDeletion, useDataDeletion } from './useDataDeletion';

/** Requests the deletion of the usage data collected so far. */
export function DeleteKestlyticsData() {
  const { createDataDeletionTask, checkDataDeleteStatus } = useAnalyticsDataDeletion();
  const deletion = useDataDeletion();
  const [isAsking, setIsAsking] = useState(false);

  // Copies the service's answer into the shared state. The description switches to the text with
  // the date as soon as a date is set.
  async function refresh(): Promise<void> {
    const { deletionRequestDate, dataDeletionRequestStatus } = await checkDataDeleteStatus();
    deletion.setDeletionTaskDate(deletionRequestDate);
    deletion.setDataDeletionTaskStatus(dataDeletionRequestStatus);
  }
  // As an effect event it can be left out of the dependencies, so the effect runs on mount and not
  // after every render.
  const refreshAtFirst = useEffectEvent(refresh);
  useEffect(() => {
    void refreshAtFirst();
  }, []);

  async function deleteData(): Promise<void> {
    setIsAsking(true);
    try {
      // A request can fail in two ways, with a status other than ok or with an exception. Both
      // show the same alert, but only the exception is logged.
      const { status } = await createDataDeletionTask();
      if (status === DataDeleteResponseStatus.ok) {
        // Set only once the request has been accepted, so that a refused request leaves the mark
        // as it was.
        deletion.setDataTrackedSinceLastDeletion(false);
        await refresh();
        toast({ title: strings('app_settings.delete_metrics_done'), severity: 'success' });
      } else tellFailure();
    } catch (error) {
      tellFailure();
      AppLogger.error(error, 'Error deleteKestlytics -');
    } finally {
      // Ends the loading state on every path, including an exception.
      setIsAsking(false);
    }
  }

  return (
    <Setting
      title={strings('app_settings.delete_metrics_title')}
      description={
        deletion.deletionTaskDate
          ? strings('app_settings.delete_metrics_asked', { date: deletion.deletionTaskDate })
          : strings('app_settings.delete_metrics_description')
      }
    >
      <Button
        isFullWidth
        variant="secondary"
        size="md"
        isLoading={isAsking}
        isDisabled={!deletion.isDataDeletionAvailable()}
        onPress={deleteData}
        testID={ids.DELETE_METRICS_BUTTON}
      >
        {strings('app_settings.delete_metrics_button')}
      </Button>
    </Setting>
  );
}

/**
 * An alert is used here instead of a toast because it offers a way on: the user can close it or go
 * to support.
 */
function tellFailure(): void {
  showAlert({
    title: strings('app_settings.delete_metrics_failed'),
    message: strings('app_settings.delete_metrics_failed_description'),
    buttons: [
      { text: strings('controls.close'), style: 'cancel' },
      { text: strings('app_settings.contact_support'), onPress: openSupport },
    ],
  });
}
