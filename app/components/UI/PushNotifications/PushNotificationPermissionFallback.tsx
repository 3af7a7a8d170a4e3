import { useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { usePushPrePromptVariant } from '~/hooks/notifications/usePushPrePromptVariant';
import { selectShouldShowWalletHomeOnboardingSteps } from '~/selectors/onboarding';
import { AppLogger } from '~/util/logger';

/** Draws nothing: switches notifications on for those whom the experiment asks without a sheet. */
export function PushNotificationPermissionFallback() {
  const { variant } = usePushPrePromptVariant();
  const { enableNotifications } = useEnableNotifications();
  const isLed = useSelector(selectShouldShowWalletHomeOnboardingSteps);
  const hasFired = useRef(false);

  useEffect(() => {
    // The first steps have a question of their own.
    if (variant !== 'push_permission' || isLed || hasFired.current) return;
    hasFired.current = true;
    enableNotifications().catch((error) => AppLogger.log('Notifications were not switched on', error));
  });

  return null;
}
