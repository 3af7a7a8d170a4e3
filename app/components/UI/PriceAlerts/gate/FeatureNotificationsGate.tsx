import { FontWeight, Icon, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { NOTIFICATION_SECTIONS, readSectionChannels } from '@nembra/notification-services-controller';
import { View } from 'react-native';
import { NOTIFICATION_PREFERENCES_QUERY_KEY, updateSectionChannels } from '~/actions/notificationServices';
import { SwitchOnSheet } from '~/components/UI/PushNotifications';
import { NotificationSettingsViewSelectorsIDs as ids } from '~/constants/notificationSettingsTestIds';
import { reactQueryService } from '~/core/ReactQueryService';
import { useFeatureNotificationsStatus } from '~/hooks/notifications/useFeatureNotificationsStatus';
import { useSwitchNotificationsOn } from '~/hooks/notifications/useSwitchNotificationsOn';
import { strings } from '~/locales/i18n';

/** Texts of the sheet for each feature, with an example notification. */
export const FEATURE_NOTIFICATIONS_GATE_COPY = {
  priceAlerts: {
    titleKey: 'notifications.feature_gate.price_alerts.title',
    descriptionKey: 'notifications.feature_gate.price_alerts.description',
    previewTitleKey: 'notifications.feature_gate.price_alerts.preview.title',
    previewMessageKey: 'notifications.feature_gate.price_alerts.preview.message',
    previewTimestampKey: 'notifications.feature_gate.price_alerts.preview.timestamp',
  },
} as const;
type Feature = keyof typeof FEATURE_NOTIFICATIONS_GATE_COPY;

const SECTION_OF = { priceAlerts: NOTIFICATION_SECTIONS.PRICE_ALERTS } as const;

/** Covers a feature whose notifications would not arrive, and offers to switch them on. */
export function FeatureNotificationsGate({ feature, onClose }: { feature: Feature; onClose: () => void }) {
  const { isMasterEnabled, isPushEnabled, isInAppEnabled, hasNotificationPreferences } = useFeatureNotificationsStatus(
    SECTION_OF[feature],
  );
  // If the preferences could not be read, assume that notifications are on.
  const isMute = !isMasterEnabled || (hasNotificationPreferences && !isPushEnabled && !isInAppEnabled);
  return isMute ? <GateSheet feature={feature} isMasterEnabled={isMasterEnabled} onClose={onClose} /> : null;
}

type SheetProps = { feature: Feature; isMasterEnabled: boolean; onClose: () => void };

function GateSheet({ feature, isMasterEnabled, onClose }: SheetProps) {
  const tw = useTailwind();
  const { switchOn } = useSwitchNotificationsOn();
  const copy = FEATURE_NOTIFICATIONS_GATE_COPY[feature];

  async function switchOnWhatIsMissing(): Promise<void> {
    if (!isMasterEnabled && !(await switchOn())) return;
    const stored = reactQueryService.queryClient.getQueryData<null>(NOTIFICATION_PREFERENCES_QUERY_KEY);
    const { pushNotificationsEnabled, inAppNotificationsEnabled } = readSectionChannels(stored, SECTION_OF[feature]);
    if (pushNotificationsEnabled || inAppNotificationsEnabled) return;
    await updateSectionChannels(SECTION_OF[feature], {
      pushNotificationsEnabled: true,
      inAppNotificationsEnabled: true,
    });
  }

  return (
    <SwitchOnSheet
      testID={ids.FEATURE_GATE_SHEET}
      title={strings(copy.titleKey)}
      closeButtonProps={{ testID: ids.FEATURE_GATE_CLOSE_BUTTON }}
      onClose={onClose}
      switchOn={switchOnWhatIsMissing}
      buttonTestID={ids.FEATURE_GATE_TURN_ON_BUTTON}
    >
      <View style={tw('gap-6 pb-2')}>
        <Text color={TextColor.TextAlternative}>{strings(copy.descriptionKey)}</Text>
        <View style={tw('flex-row items-center gap-4 rounded-xl bg-muted p-4')} aria-hidden>
          <Icon name="Notification" />
          <View style={tw('flex-1')}>
            <Text fontWeight={FontWeight.Medium}>{strings(copy.previewTitleKey)}</Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings(copy.previewMessageKey)}
            </Text>
          </View>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="self-start">
            {strings(copy.previewTimestampKey)}
          </Text>
        </View>
      </View>
    </SwitchOnSheet>
  );
}
