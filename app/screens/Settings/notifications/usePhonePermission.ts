import { useCallback, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { type NativePushPermissionStatus, resolveNativePushPermissionStatus } from '~/core/NotificationsService';
import { appState } from '~/platform/app-state';
import { selectIsNembraPushNotificationsEnabled } from '~/selectors/notificationServices';

/** Whether the phone allows notifications. Read again when the user returns from the phone's settings. */
export function usePhonePermission() {
  const [status, setStatus] = useState<NativePushPermissionStatus>();
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  const refresh = useCallback(() => void resolveNativePushPermissionStatus().then(setStatus), []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: switching pushes on can change the permission.
  useEffect(refresh, [refresh, isPushEnabled]);
  useEffect(() => appState.subscribe((phase) => phase === 'active' && refresh()), [refresh]);
  return {
    isGranted: status?.nativeOsPermissionEnabled,
    /** The phone will not prompt again, so the user has to change its settings. */
    isRefused: status ? !status.nativeOsPermissionEnabled && !status.nativeOsPermissionPromptable : false,
    refresh,
  };
}
