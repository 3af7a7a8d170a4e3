import { Switch } from '@nembra/design-system';
import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import type { NotificationChannelKey } from '~/actions/notificationServices';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import { TradingSignalsSetupBottomSheetSelectorsIDs as ids } from '../testIds';

const { SOCIAL_AI } = NOTIFICATION_SECTIONS;
const CHANNELS = {
  pushNotificationsEnabled: { label: 'social_leaderboard.setup.push', testID: ids.PUSH_TOGGLE },
  inAppNotificationsEnabled: { label: 'social_leaderboard.setup.in_app', testID: ids.IN_APP_TOGGLE },
} as const;

type Props = { channel: NotificationChannelKey; save(write: Promise<void>): Promise<void> };

/** A switch for trading signals on one notification channel. */
export function ChannelSwitch({ channel, save }: Props) {
  const { getSectionChannels, updateSectionChannel } = useNotificationStoragePreferences();
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: getSectionChannels(SOCIAL_AI)[channel],
    onPersist: (next) => save(updateSectionChannel(SOCIAL_AI, channel, next)),
  });
  const { label, testID } = CHANNELS[channel];
  return <Switch label={strings(label)} isOn={value} onValueChange={onValueChange} testID={testID} />;
}
