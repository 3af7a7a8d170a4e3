/*
 * Shows the push and in-app switches of one notification topic, and below them the extra options
 * that some topics have. The route names the topic; the screen looks up its texts and leaves the
 * rest to NotificationSettingsSectionContent, which needs only the type. Both switches draw on one
 * preferences hook and save through persist, and their values together decide whether the extra
 * options are enabled.
 */
import { BannerAlert, SectionDivider, Skeleton, Text, TextColor, TextVariant } from '@nembra/design-system';
import { NOTIFICATION_SECTIONS, type NotificationSection } from '@nembra/notification-services-controller';
import type { NotificationChannelKey } from '~/actions/notificationServices';
import { SocialAINotificationPreferencesContent } from '~/components/UI/TradingSignals';
import { NotificationSettingsViewSelectorsIDs as IDs } from '~/constants/notificationSettingsTestIds';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { SecurityOptionToggle } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { AccountsList } from './AccountsList';
import { SECTIONS } from './sections';
import { tellUnchanged } from './tellUnchanged';

/**
 * Used here to build the test IDs of the switches. The preferences are saved under other keys,
 * such as pushNotificationsEnabled, so the two sets are not interchangeable.
 */
export const NotificationChannel = { IN_APP: 'in_app', PUSH: 'push', ALL: 'all' } as const;

/** The notification channels and further options of one topic. */
export function NotificationSettingsSection() {
  const { type } = useParams<RouteParams[typeof RouteNames.SETTINGS.NOTIFICATION_SETTINGS_SECTION]>();
  const section = SECTIONS.find((entry) => entry.type === type);
  // A type without an entry in SECTIONS has no title or description to show, so the screen stays
  // empty.
  if (!section) return null;
  return (
    <SettingsPage title={strings(section.title)} testID={IDs.SECTION(type)} backButtonTestID={IDs.BACK_BUTTON}>
      <Text color={TextColor.TextAlternative} twClassName="-mt-6">
        {strings(section.description)}
      </Text>
      <NotificationSettingsSectionContent type={type} />
    </SettingsPage>
  );
}

export function NotificationSettingsSectionContent({ type }: { type: NotificationSection }) {
  const { preferences, isLoading, error, refetch, getSectionChannels, updateSectionChannel } =
    useNotificationStoragePreferences();
  // Read before the check for missing preferences, so this must give an object even while nothing
  // is loaded.
  const channels = getSectionChannels(type);

  async function persist(channel: NotificationChannelKey, nextValue: boolean): Promise<void> {
    try {
      await updateSectionChannel(type, channel, nextValue);
    } catch (failure) {
      AppLogger.error(new Error('Failed to update notification section channel'), {
        message: 'NotificationSettingsSectionContent: update channel failed',
        type,
        channel,
        nextValue,
      });
      tellUnchanged();
      // Thrown again after the user has been told, so that onPersist rejects. If the failure ended
      // here, the toggle hook could not tell it from a successful save.
      throw failure;
    }
  }
  const push = useOptimisticToggleValue({
    remoteValue: channels.pushNotificationsEnabled,
    onPersist: (next) => persist('pushNotificationsEnabled', next),
  });
  const inApp = useOptimisticToggleValue({
    remoteValue: channels.inAppNotificationsEnabled,
    onPersist: (next) => persist('inAppNotificationsEnabled', next),
  });

  // This return stands below the toggle hooks because they must run on each render. Preferences
  // that are already there keep the switches visible during a reload. Without them there is a
  // placeholder while loading, then a banner: after an error it has a retry button, otherwise it
  // says that notifications were never on and has no button label.
  if (!preferences) {
    if (isLoading) return <Skeleton height={96} />;
    return (
      <BannerAlert
        severity="warning"
        description={strings(
          error ? 'app_settings.notifications_opts.unreadable' : 'app_settings.notifications_opts.never_on',
        )}
        actionButtonLabel={error ? strings('notifications.try_again') : undefined}
        actionButtonOnPress={() => void refetch()}
      />
    );
  }
  // The push switch of this topic has a test ID of its own; its in-app switch uses the general
  // pattern.
  const isPerps = type === NOTIFICATION_SECTIONS.PERPS;
  return (
    <>
      <SecurityOptionToggle
        switchTestID={isPerps ? IDs.PERPS_NOTIFICATIONS_TOGGLE : IDs.SECTION_TOGGLE(type, NotificationChannel.PUSH)}
        title={strings('app_settings.notifications_opts.channel_push')}
        value={push.value}
        onOptionUpdated={push.onValueChange}
      />
      <SecurityOptionToggle
        switchTestID={IDs.SECTION_TOGGLE(type, NotificationChannel.IN_APP)}
        title={strings('app_settings.notifications_opts.channel_in_app')}
        value={inApp.value}
        onOptionUpdated={inApp.onValueChange}
      />
      <ExtraContent type={type} disabled={!push.value && !inApp.value} />
    </>
  );
}

/**
 * Disabled only when both channels are off: with push off and in-app on, the options stay usable.
 * It follows the values the switches show, not the stored ones. Topics without a branch here add
 * nothing.
 */
function ExtraContent({ type, disabled = false }: { type: NotificationSection; disabled?: boolean }) {
  if (type === NOTIFICATION_SECTIONS.WALLET_ACTIVITY) {
    return (
      <>
        <SectionDivider />
        <AccountsList disabled={disabled} />
      </>
    );
  }
  // The push toggle is left out because the channel switches above already offer push for this
  // topic.
  if (type === NOTIFICATION_SECTIONS.SOCIAL_AI) {
    return (
      <>
        <SectionDivider />
        <SocialAINotificationPreferencesContent
          showPushToggle={false}
          withHorizontalPadding={false}
          disabled={disabled}
          onFailure={tellUnchanged}
        />
      </>
    );
  }
  // There is nothing to operate here, so disabled only mutes the colour of the text.
  if (type === NOTIFICATION_SECTIONS.MARKETING) {
    return (
      <Text variant={TextVariant.BodySm} color={disabled ? TextColor.TextMuted : TextColor.TextAlternative}>
        {strings('app_settings.notifications_opts.marketing_disclaimer')}
      </Text>
    );
  }
  return null;
}
