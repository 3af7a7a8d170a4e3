import { withTimeLimit } from '@nembra/controller-host';
import { isOnChainNotification, TRIGGER_TYPES, toPushAnalyticsPayload } from '@nembra/notification-services-controller';
import { useEffect, useEffectEvent, useState } from 'react';
import { useSelector } from 'react-redux';
import { fetchNotifications, markNotificationsAsRead } from '~/actions/notificationServices';
import { BuildConstants } from '~/constants/BuildConstants';
import { KestlyticsEvents } from '~/core/Analytics';
import { AppStateEventProcessor } from '~/core/AppStateEventProcessor';
import { EngineHolder } from '~/core/Engine/holder';
import { isAllowedBrazeDeeplink } from '~/core/Marketing';
import {
  extractPushNotificationDeeplink,
  getBrazeInitialPush,
  hearMarketingPush,
  subscribeToBrazePushOpens,
} from '~/core/NotificationManager';
import { syncPushNotificationOsPermission } from '~/core/NotificationsService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { appState } from '~/platform/app-state';
import { phoneNotifications } from '~/platform/notifications';
import { selectIsUnlocked } from '~/selectors/keyringController';
import { selectCurrentRoute } from '~/selectors/navigation';
import {
  selectIsNembraNotificationsEnabled,
  selectIsNembraPushNotificationsEnabled,
} from '~/selectors/notificationServices';
import { AnalyticsEventBuilder, analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { isCovered } from '~/util/navigation/isCovered';
import { openInMain } from '~/util/navigation/openInMain';
import { hasNotificationSubscriptionExpired, updateNotificationSubscriptionExpiration } from '~/util/notifications';

/** Load the list later, so that it does not delay the user's first action on the home screen. */
const REFRESH_DELAY_MS = 3000;
const PATIENCE_MS = 5000;

/**
 * Keeps the phone's notification settings in sync with the wallet's, and opens the right screen when the user presses a
 * notification.
 */
export function useNotificationHandler(): void {
  useStartupNotificationsEffect();
  useNotificationOsPermissionEffect();
}

function useStartupNotificationsEffect(): void {
  const isEnabled = useSelector(selectIsNembraNotificationsEnabled);
  const isUnlocked = useSelector(selectIsUnlocked);
  const route = useSelector(selectCurrentRoute);
  const [pressed, setPressed] = useState<{ id: string; hasLink: boolean }>();

  useEffect(() => {
    const open = (link: string | null) => link && isAllowedBrazeDeeplink(link) && openLink(link);
    void getBrazeInitialPush().then(({ deeplink }) => open(deeplink));
    const subscription = subscribeToBrazePushOpens(open);
    return () => subscription?.remove();
  }, []);

  useEffect(() => {
    // While notifications are off, the native library is not loaded.
    if (!isEnabled) return;
    return phoneNotifications.onPress((data) => {
      if (hearMarketingPush(data)) return;
      const payload = toPushAnalyticsPayload(data);
      if (payload) reportPress(payload);
      const link = extractPushNotificationDeeplink(data);
      if (link) openLink(link);
      setPressed({ id: payload?.notification_id ?? '', hasLink: Boolean(link) });
    });
  }, [isEnabled]);

  useEffect(() => {
    if (!isEnabled || !isUnlocked) return;
    const timer = setTimeout(() => {
      refresh().catch((error) => AppLogger.log('The notifications could not be refreshed', error));
    }, REFRESH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [isEnabled, isUnlocked]);

  const openWhenFree = useEffectEvent(() => {
    if (!pressed || !isUnlocked || isCovered()) return;
    setPressed(undefined);
    const { id, hasLink } = pressed;
    if (!hasLink) openNotification(id).catch((error) => AppLogger.error(error, 'A notification could not be opened'));
    // The link has opened what the notification is about, but the menu would still count it as unread.
    else if (id) markNotificationsAsRead([{ id, type: TRIGGER_TYPES.PLATFORM, isRead: false }]).catch(ignore);
  });
  // The lock and login screens close with a change of the route.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of any of these values requires a new check.
  useEffect(openWhenFree, [pressed, isUnlocked, route]);
}

function useNotificationOsPermissionEffect(): void {
  const isPushEnabled = useSelector(selectIsNembraPushNotificationsEnabled);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the wallet's switch must match the phone's.
  useEffect(() => {
    void syncPushNotificationOsPermission();
  }, [isPushEnabled]);

  useEffect(() => {
    let last = appState.current();
    return appState.subscribe((phase) => {
      if (phase === 'active' && last !== 'active') void syncPushNotificationOsPermission();
      last = phase;
    });
  }, []);
}

/** Handles the link like any other: it waits for the unlock, and the user sees it before it opens. */
const openLink = (link: string) =>
  AppStateEventProcessor.setCurrentDeeplink(link, BuildConstants.DEEPLINKS.ORIGIN_DEEPLINK);

async function refresh(): Promise<void> {
  if (hasNotificationSubscriptionExpired()) {
    await EngineHolder.context.NotificationServicesController.renewPushRegistration();
    await updateNotificationSubscriptionExpiration();
  }
  await fetchNotifications();
}

/** Opens the notification of a push, or the list if it is unknown. */
async function openNotification(id: string): Promise<void> {
  const find = () =>
    EngineHolder.context.NotificationServicesController.state.nembraNotificationsList.find((one) => one.id === id);
  if (id && !find()) await withTimeLimit(fetchNotifications().catch(ignore), PATIENCE_MS, ignore);
  const notification = find();
  const { navigation } = NavigationHolder;
  // The wallet may have locked while the list was loading. Do not open anything behind the lock screen.
  if (!navigation || !EngineHolder.isUnlocked || isCovered()) return;
  if (notification) markNotificationsAsRead([notification]).catch(ignore);
  if (notification && isOnChainNotification(notification)) {
    openInMain(navigation, { screen: RouteNames.NOTIFICATIONS.DETAILS, params: { notification } });
  } else openInMain(navigation, { screen: RouteNames.NOTIFICATIONS.VIEW });
}

const ignore = () => undefined;

/** Reports the press to analytics, without the notification's link. */
function reportPress({ deeplink: _, ...properties }: NonNullable<ReturnType<typeof toPushAnalyticsPayload>>): void {
  const { NOTIFICATION_CLICKED } = KestlyticsEvents;
  analytics.trackEvent(
    AnalyticsEventBuilder.createEventBuilder(NOTIFICATION_CLICKED).addProperties(properties).build(),
  );
}
