import {
  BannerAlert,
  Button,
  ButtonIcon,
  ButtonSize,
  ButtonVariant,
  Icon,
  IconColor,
  IconSize,
  Screen,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useListNotifications } from '~/hooks/notifications/useListNotifications';
import { useSwitchNotificationsOn } from '~/hooks/notifications/useSwitchNotificationsOn';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsNembraNotificationsEnabled } from '~/selectors/notificationServices';
import { AppLogger } from '~/util/logger';
import { isNotificationsFeatureEnabled } from '~/util/notifications';
import { NotificationsViewSelectorsIDs as IDs, NotificationMenuViewSelectorsIDs as MenuIDs } from '../testIds';
import { useMarkAsReadCallback, useNotificationFilters } from './hooks';
import { Notifications } from './Notifications';

/** Events of the user's accounts, and announcements of the app. */
export function NotificationsView() {
  const navigation = useNavigation<NavigationReference>();
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const { listNotifications, notificationsData, isLoading, error } = useListNotifications();
  const { allNotifications } = useNotificationFilters({ notifications: notificationsData });
  const { handleMarkAllAsRead, loading: isMarking } = useMarkAsReadCallback({ notifications: notificationsData });
  const { switchOn, isSwitching } = useSwitchNotificationsOn();
  const hasUnread = allNotifications.some(({ isRead }) => !isRead);
  // Moxels notify without the service, so the list can have entries although the user has not switched it on.
  const hasList = isEnabled || allNotifications.length > 0;

  const refresh = () => {
    listNotifications().catch((failure) => AppLogger.log('The notifications could not be refreshed', failure));
  };
  const refreshOnce = useEffectEvent(refresh);
  useEffect(() => {
    if (isEnabled) refreshOnce();
  }, [isEnabled]);

  const header = (
    <>
      <Text variant={TextVariant.PageHeading} accessibilityRole="header" testID={MenuIDs.TITLE} twClassName="px-6 pb-4">
        {strings('notifications.title')}
      </Text>
      {error && isEnabled ? (
        <BannerAlert
          severity="warning"
          twClassName="mx-6 mb-2"
          description={strings('notifications.not_refreshed')}
          actionButtonLabel={strings('notifications.try_again')}
          actionButtonOnPress={refresh}
          actionButtonProps={{ isLoading }}
        />
      ) : null}
    </>
  );

  return (
    <Screen
      testID={IDs.NOTIFICATIONS_CONTAINER}
      onBack={navigation.goBack}
      backButtonProps={{
        iconName: 'Close',
        accessibilityLabel: strings('controls.close'),
        testID: MenuIDs.CLOSE_BUTTON,
      }}
      headerEndAccessory={
        isNotificationsFeatureEnabled() ? (
          <ButtonIcon
            iconName="Setting"
            accessibilityLabel={strings('notifications.open_settings')}
            onPress={() => navigation.navigate(RouteNames.SETTINGS_VIEW, { screen: RouteNames.SETTINGS.NOTIFICATIONS })}
            twClassName="-mr-2"
            testID={MenuIDs.COG_WHEEL}
          />
        ) : null
      }
      isScrollable={false}
      hasGutter={false}
      footer={
        !isEnabled ? (
          <Button
            size={ButtonSize.Lg}
            isFullWidth
            isLoading={isSwitching}
            onPress={() => void switchOn()}
            testID={IDs.ENABLE_NOTIFICATIONS_BUTTON}
          >
            {strings('notifications.disabled.enable')}
          </Button>
        ) : hasUnread ? (
          <Button
            variant={ButtonVariant.Secondary}
            size={ButtonSize.Lg}
            isFullWidth
            startIconName="CheckAll"
            isLoading={isMarking}
            onPress={handleMarkAllAsRead}
            testID={IDs.MARK_ALL_AS_READ}
          >
            {strings('notifications.mark_all_as_read')}
          </Button>
        ) : null
      }
    >
      {hasList ? (
        <Notifications
          loading={isLoading && allNotifications.length === 0}
          navigation={navigation}
          allNotifications={allNotifications}
          onRefresh={refresh}
          header={header}
        />
      ) : (
        <>
          {header}
          <Disabled />
        </>
      )}
    </Screen>
  );
}

function Disabled() {
  const tw = useTailwind();
  return (
    <View testID={IDs.DISABLED_NOTIFICATIONS_CONTAINER} style={tw('items-center gap-2 px-6 pt-24')}>
      <Icon
        name="NotificationOff"
        size={IconSize.Xl}
        color={IconColor.IconDefault}
        testID={IDs.DISABLED_NOTIFICATIONS_ICON}
      />
      <Text variant={TextVariant.HeadingMd} twClassName="pt-2 text-center">
        {strings('notifications.disabled.title')}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {strings('notifications.disabled.message')}
      </Text>
    </View>
  );
}
