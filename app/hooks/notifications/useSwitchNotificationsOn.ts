import { ToastSeverity, toast } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useSelector } from 'react-redux';

import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { AppLogger } from '~/util/logger';
import { useEnableNotifications } from './useEnableNotifications';

/**
 * Switches notifications on, or tells the user why it failed. If basic functionality is off, it asks the user to enable
 * that first.
 */
export function useSwitchNotificationsOn() {
  const { navigate } = useNavigation<NavigationReference>();
  const hasServices = useSelector(selectBasicFunctionalityEnabled);
  const { enableNotifications } = useEnableNotifications();
  const [isSwitching, setSwitching] = useState(false);

  /** Resolves to true if notifications are on. */
  async function switchOn(): Promise<boolean> {
    if (isSwitching) return false;
    if (!hasServices) {
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
        screen: RouteNames.SHEET.BASIC_FUNCTIONALITY,
        params: { caller: RouteNames.SETTINGS.NOTIFICATIONS },
      });
      return false;
    }
    setSwitching(true);
    try {
      await enableNotifications();
      return true;
    } catch (error) {
      AppLogger.error(error, 'Notifications were not switched on');
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
      return false;
    } finally {
      setSwitching(false);
    }
  }

  return { switchOn, isSwitching };
}
