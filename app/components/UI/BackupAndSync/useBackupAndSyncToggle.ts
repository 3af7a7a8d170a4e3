import { BACKUPANDSYNC_FEATURES } from '@nembra/profile-sync-controller';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsBackupAndSyncEnabled } from '~/selectors/identity';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useAnalytics } from '~/util/analytics';
import { whenIdle } from '~/util/whenIdle';
import { useBackupAndSync } from './useBackupAndSync';

export type BackupAndSyncToggleOptions = {
  /** Replaces the switch's own analytics event. */
  trackBackupAndSyncToggleEventOverride?: (newValue: boolean) => void;
};

/**
 * The main switch. It is off while outside services are disabled, whatever the stored choice, and then asks before it
 * turns both on.
 */
export function useBackupAndSyncToggle({ trackBackupAndSyncToggleEventOverride }: BackupAndSyncToggleOptions = {}) {
  const { navigate } = useNavigation<NavigationReference>();
  const { trackEvent, createEventBuilder } = useAnalytics();
  const { error, setIsBackupAndSyncFeatureEnabled } = useBackupAndSync();
  const hasServices = useSelector(selectBasicFunctionalityEnabled);
  const wasNotifying = useSelector(selectIsNembraNotificationsEnabled);
  const isOn = useSelector(selectIsBackupAndSyncEnabled) && hasServices;

  function track(newValue: boolean): void {
    if (trackBackupAndSyncToggleEventOverride) {
      trackBackupAndSyncToggleEventOverride(newValue);
      return;
    }
    const change = {
      settings_group: 'backup_and_sync',
      settings_type: 'main',
      old_value: !newValue,
      new_value: newValue,
      was_notifications_on: wasNotifying,
    };
    trackEvent(createEventBuilder(KestlyticsEvents.SETTINGS_UPDATED).addProperties(change).build());
  }

  const change = (enabled: boolean) => setIsBackupAndSyncFeatureEnabled(BACKUPANDSYNC_FEATURES.main, enabled);

  function toggle(): void {
    if (isOn || hasServices) {
      track(!isOn);
      // Let the switch move before the work starts.
      whenIdle(() => void change(!isOn));
      return;
    }
    navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
      screen: RouteNames.SHEET.CONFIRM_TURN_ON_BACKUP_AND_SYNC,
      params: { enableBackupAndSync: () => change(true), trackEnableBackupAndSyncEvent: () => track(true) },
    });
  }

  return { isOn, toggle, error };
}
