import { useEffect, useRef } from 'react';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { usePushPrePromptVariant } from '~/hooks/notifications/usePushPrePromptVariant';
import { AppLogger } from '~/util/logger';

/** Renders nothing. Switches notifications on for users whose A/B test variant asks without a sheet. */
export function PushNotificationPermissionFallback() {
  const { variant } = usePushPrePromptVariant();
  const { enableNotifications } = useEnableNotifications();
  const hasFired = useRef(false);

  useEffect(() => {
    if (variant !== 'push_permission' || hasFired.current) return;
    hasFired.current = true;
    enableNotifications().catch((error) => AppLogger.log('Notifications were not switched on', error));
  });

  return null;
}
