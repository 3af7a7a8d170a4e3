/*
 * Offers notifications about perps and switches them on. The tooltip is a list item that appears
 * only when such notifications cannot reach the user, and its press is left to the caller. The
 * sheet does the work: it turns on the master switch if needed, then the channels of the perps
 * section, and closes itself once both have succeeded.
 */
import {
  ActionListItem,
  type BottomSheetRef,
  Button,
  Text,
  TextColor,
  ToastSeverity,
  toast,
} from '@nembra/design-system';
import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import { useRef, useState } from 'react';
import { updateSectionChannels } from '~/actions/notificationServices';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { useFeatureNotificationsStatus } from '~/hooks/notifications/useFeatureNotificationsStatus';
import { useSwitchNotificationsOn } from '~/hooks/notifications/useSwitchNotificationsOn';
import { strings } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';

const { PERPS } = NOTIFICATION_SECTIONS;

/** Offers notifications about positions to users who have a position but no notifications. */
export function PerpsNotificationTooltip({ onPress }: { onPress: () => void }) {
  const status = useFeatureNotificationsStatus(PERPS);
  // The master switch alone is not enough: with it on but both channels off, nothing arrives and
  // the offer still appears. One open channel is enough to hide it.
  const isHeard = status.isMasterEnabled && (status.isPushEnabled || status.isInAppEnabled);
  // Until the preferences are loaded the status may be incomplete, so nothing is shown rather than
  // an offer that might vanish a moment later.
  if (isHeard || status.isPreferencesLoading) return null;
  return (
    <ActionListItem
      iconName="Notification"
      label={strings('perps.notifications.offer')}
      onPress={onPress}
      testID="perps-notification-tooltip"
    />
  );
}

export function PerpsNotificationBottomSheet({ onClose }: { onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const { isMasterEnabled } = useFeatureNotificationsStatus(PERPS);
  const { switchOn } = useSwitchNotificationsOn();
  const [isSwitching, setSwitching] = useState(false);

  // The master switch comes first, and the channels are left untouched if it stays off. An early
  // return or an error leaves the sheet open, so the user can press again.
  async function turnOn(): Promise<void> {
    setSwitching(true);
    try {
      // On failure, `switchOn` itself shows the reason.
      if (!isMasterEnabled && !(await switchOn())) return;
      await updateSectionChannels(PERPS, { pushNotificationsEnabled: true, inAppNotificationsEnabled: true });
      sheet.current?.onCloseBottomSheet();
    } catch (error) {
      AppLogger.error(error, 'Notifications about perps were not switched on');
      toast({ title: strings('notifications.enable_failed'), severity: ToastSeverity.Danger });
    } finally {
      // Also runs after the early return above, so the button stops loading on each way out.
      setSwitching(false);
    }
  }
  return (
    <TitledSheet
      ref={sheet}
      title={strings('perps.notifications.title')}
      onClose={onClose}
      testID="perps-notification-sheet"
      footer={
        <Button isFullWidth isLoading={isSwitching} onPress={() => void turnOn()} testID="perps-notification-turn-on">
          {strings('perps.notifications.turn_on')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings('perps.notifications.text')}</Text>
    </TitledSheet>
  );
}
