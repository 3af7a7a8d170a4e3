import { BannerAlert, SectionDivider } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useSelector, useStore } from 'react-redux';
import { fetchNotifications, setFeatureAnnouncementsEnabled } from '~/actions/notificationServices';
import { NotificationSettingsViewSelectorsIDs as IDs } from '~/constants/notificationSettingsTestIds';
import { EngineService } from '~/core/EngineService';
import { NotificationsService, resolveNativePushPermissionEnabled } from '~/core/NotificationsService';
import { useContiguousLoading } from '~/hooks/notifications/useContiguousLoading';
import { useDisableNotifications } from '~/hooks/notifications/useDisableNotifications';
import { useEnableNotifications } from '~/hooks/notifications/useEnableNotifications';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { useOptimisticToggleValue } from '~/hooks/notifications/useOptimisticToggleValue';
import { usePushNotificationsToggle } from '~/hooks/notifications/usePushNotificationsToggle';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectIsFeatureAnnouncementsEnabled,
  selectIsNembraNotificationsEnabled,
  selectIsNembraPushNotificationsEnabled,
  selectIsUpdatingNembraNotifications,
  selectIsUpdatingPushNotifications,
} from '~/selectors/notificationServices';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { SecurityOptionToggle } from '../controls/Setting';
import { SettingsPage } from '../controls/SettingsPage';
import { getStatusText } from './getStatusText';
import { NotificationRow } from './NotificationRow';
import { SECTIONS, type SectionEntry } from './sections';
import { tellUnchanged } from './tellUnchanged';
import { usePhonePermission } from './usePhonePermission';

/** The main switch for notifications, their channels and their topics. */
export function NotificationsSettings() {
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  return (
    <SettingsPage title={strings('notifications.title')} testID={IDs.CONTAINER} backButtonTestID={IDs.BACK_BUTTON}>
      <MainSwitch />
      {isEnabled ? (
        <>
          <PushSwitch />
          <SectionDivider />
          <Sections />
          <SectionDivider testID={IDs.FEATURE_ANNOUNCEMENT_SEPARATOR} />
          <AnnouncementsSwitch />
        </>
      ) : null}
    </SettingsPage>
  );
}

function MainSwitch() {
  const { navigate } = useNavigation<NavigationReference>();
  const hasServices = useSelector(selectBasicFunctionalityEnabled);
  const { enableNotifications } = useEnableNotifications();
  const { disableNotifications, data: isEnabled } = useDisableNotifications();
  const isUpdating = useContiguousLoading(
    useSelector(selectIsUpdatingNembraNotifications),
    useSelector(selectIsUpdatingPushNotifications),
  );
  const { value, onValueChange, pendingWrites } = useOptimisticToggleValue({
    remoteValue: isEnabled,
    async onPersist(next) {
      try {
        await (next ? enableNotifications() : disableNotifications());
      } catch (error) {
        AppLogger.error(error, 'The notifications could not be switched');
        tellUnchanged();
        throw error;
      }
    },
    isToggleEnabled: (next) => !next || hasServices,
    onToggleBlocked: () =>
      navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
        screen: RouteNames.SHEET.BASIC_FUNCTIONALITY,
        params: { caller: RouteNames.SETTINGS.NOTIFICATIONS },
      }),
  });
  return (
    <SecurityOptionToggle
      switchTestID={IDs.NOTIFICATIONS_TOGGLE}
      title={strings('app_settings.notifications_opts.main_title')}
      description={strings(
        isUpdating && pendingWrites > 0
          ? 'app_settings.notifications_opts.main_changing'
          : 'app_settings.notifications_opts.main_desc',
      )}
      value={value}
      onOptionUpdated={onValueChange}
    />
  );
}

function PushSwitch() {
  const store = useStore<RootState>();
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  const { togglePushNotification } = usePushNotificationsToggle();
  const { isGranted, isRefused, refresh } = usePhonePermission();
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: isPushEnabled && isGranted !== false,
    async onPersist(next) {
      try {
        await togglePushNotification(next);
        EngineService.flushState();
        // Enabling push never rejects, and has no effect without the phone's permission, so check the result.
        const canCome =
          selectIsNembraPushNotificationsEnabled(store.getState()) && (await resolveNativePushPermissionEnabled());
        if (next && !canCome) throw new Error('No pushes can come');
      } catch (error) {
        AppLogger.log('The pushes could not be switched', error);
        tellUnchanged();
        throw error;
      } finally {
        refresh();
      }
    },
    isToggleEnabled: (next) => !next || !isRefused,
    onToggleBlocked: () => NotificationsService.openSystemSettings(),
  });
  return (
    <View>
      <SecurityOptionToggle
        switchTestID={IDs.PUSH_NOTIFICATIONS_TOGGLE}
        title={strings('app_settings.notifications_opts.push_title')}
        description={strings('app_settings.notifications_opts.push_desc')}
        value={value}
        onOptionUpdated={onValueChange}
      />
      {isRefused ? (
        <BannerAlert
          severity="warning"
          twClassName="mt-4"
          testID={IDs.SYSTEM_SETTINGS}
          description={strings('app_settings.notifications_opts.phone_refuses')}
          actionButtonLabel={strings('app_settings.notifications_opts.open_phone_settings')}
          actionButtonOnPress={() => NotificationsService.openSystemSettings()}
        />
      ) : null}
    </View>
  );
}

function Sections() {
  const { navigate } = useNavigation<NavigationReference>();
  const { preferences, isLoading, error, refetch, getSectionChannels } = useNotificationStoragePreferences();
  if (!preferences && error) {
    return (
      <BannerAlert
        severity="warning"
        description={strings('app_settings.notifications_opts.unreadable')}
        actionButtonLabel={strings('notifications.try_again')}
        actionButtonOnPress={() => void refetch()}
        actionButtonProps={{ isLoading }}
      />
    );
  }
  return (
    <View>
      {SECTIONS.map((section) => (
        <SectionRow
          key={section.type}
          section={section}
          status={isLoading ? strings('controls.loading') : getStatusText(getSectionChannels(section.type))}
          onPress={() => navigate(RouteNames.SETTINGS.NOTIFICATION_SETTINGS_SECTION, { type: section.type })}
        />
      ))}
    </View>
  );
}

type SectionRowProps = { section: SectionEntry; status: string; onPress: () => void };

function SectionRow({ section: { type, title, iconName, selectIsVisible }, ...row }: SectionRowProps) {
  const isVisible = useSelector((state: RootState) => selectIsVisible?.(state) ?? true);
  return isVisible ? (
    <NotificationRow {...row} title={strings(title)} iconName={iconName} testID={IDs.SECTION(type)} />
  ) : null;
}

function AnnouncementsSwitch() {
  const { value, onValueChange } = useOptimisticToggleValue({
    remoteValue: useSelector(selectIsFeatureAnnouncementsEnabled),
    async onPersist(next) {
      await setFeatureAnnouncementsEnabled(next);
      fetchNotifications().catch((error) => AppLogger.log('The list could not be refreshed', error));
    },
  });
  return (
    <SecurityOptionToggle
      switchTestID={IDs.FEATURE_ANNOUNCEMENTS_TOGGLE}
      title={strings('app_settings.notifications_opts.announcements_title')}
      description={strings('app_settings.notifications_opts.announcements_desc')}
      value={value}
      onOptionUpdated={onValueChange}
    />
  );
}
