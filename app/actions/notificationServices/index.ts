import type { NotificationPreferences } from '@nembra/authenticated-user-storage';
import type {
  EnableOptions,
  MarkableNotification,
  NotificationSection,
} from '@nembra/notification-services-controller';
import { NOTIFICATION_SECTIONS } from '@nembra/notification-services-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { reactQueryService } from '~/core/ReactQueryService';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectAiSocialAusCacheRefreshEnabled } from '~/selectors/socialLeaderboard';
import { AppLogger } from '~/util/logger';
import { isNotificationsFeatureEnabled } from '~/util/notifications';

// Unlike the identity actions these throw: their callers show a failure beside the switch that was pressed.

const services = () => EngineHolder.context.NotificationServicesController;

/** The query key of the notification preferences. */
export const NOTIFICATION_PREFERENCES_QUERY_KEY = ['AuthenticatedUserStorageService:getNotificationPreferences'];

/** Refreshes the preferences on all screens, also on those that open later. */
const refreshPreferences = () =>
  reactQueryService.queryClient.invalidateQueries({
    queryKey: NOTIFICATION_PREFERENCES_QUERY_KEY,
    refetchType: 'all',
  });

export function assertIsFeatureEnabled(): void {
  if (!isNotificationsFeatureEnabled()) throw new Error('Notifications are not available');
}

export async function enableNotifications(options?: EnableOptions): Promise<void> {
  assertIsFeatureEnabled();
  await services().enableNembraNotifications(options);
  await refreshPreferences();
}

export async function disableNotifications(): Promise<void> {
  assertIsFeatureEnabled();
  await services().disableNotificationServices();
}

/** Registers the phone for the accounts with notifications. */
export async function enablePushNotifications(): Promise<void> {
  assertIsFeatureEnabled();
  await services().enablePushNotifications();
}

/** Switches push notifications off. The list in the app stays on. */
export async function disablePushNotifications(): Promise<void> {
  assertIsFeatureEnabled();
  await services().disablePushNotifications();
}

export async function fetchNotifications(): Promise<void> {
  assertIsFeatureEnabled();
  await services().fetchAndUpdateNembraNotifications();
}

export async function markNotificationsAsRead(notifications: MarkableNotification[]): Promise<void> {
  assertIsFeatureEnabled();
  await services().markNembraNotificationsAsRead(notifications);
}

/** Switches notifications of accounts on or off. */
export async function setAccountNotificationsEnabled(addresses: string[], enabled: boolean): Promise<void> {
  assertIsFeatureEnabled();
  await (enabled ? services().enableAccounts(addresses) : services().disableAccounts(addresses));
  await refreshPreferences();
}

export async function setFeatureAnnouncementsEnabled(enabled: boolean): Promise<void> {
  assertIsFeatureEnabled();
  services().setFeatureAnnouncementsEnabled(enabled);
}

export async function hasNotificationPreferences(): Promise<boolean> {
  const { controllerMessenger } = EngineHolder;
  return (await controllerMessenger.call('AuthenticatedUserStorageService:getNotificationPreferences')) !== null;
}

export type NotificationChannelKey = 'pushNotificationsEnabled' | 'inAppNotificationsEnabled';

/** Changes single channels of a section. Throws if notifications were never switched on. */
export const updateSectionChannels = (
  section: NotificationSection,
  channels: { [Channel in NotificationChannelKey]?: boolean },
): Promise<void> => updateSection(section, () => channels);

/** Merges a change into a section's stored preferences. Throws if notifications were never switched on. */
export async function updateSection(
  section: NotificationSection,
  change: (stored: Readonly<Record<string, unknown>>) => object,
): Promise<void> {
  assertIsFeatureEnabled();
  let isThere = false;
  await EngineHolder.controllerMessenger.call(
    'AuthenticatedUserStorageService:changeNotificationPreferences',
    (preferences) => {
      if (!preferences) return undefined;
      isThere = true;
      const stored = (preferences[section] ?? {}) as Record<string, unknown>;
      return { ...preferences, [section]: { ...stored, ...change(stored) } } as NotificationPreferences;
    },
    'mobile',
  );
  if (!isThere) throw new Error('Notifications have never been switched on');
  if (section === NOTIFICATION_SECTIONS.SOCIAL_AI) tellOfChangedSignals();
  await refreshPreferences();
}

/** Informs the service that sends trading signals, because it caches these preferences. */
function tellOfChangedSignals(): void {
  if (!selectAiSocialAusCacheRefreshEnabled(ReduxService.store.getState())) return;
  EngineHolder.context.SocialService.refreshNotificationPreferencesCache().catch((error) =>
    AppLogger.log('The sender of trading signals was not told of a change', error),
  );
}

export const setMarketingNotificationPreferencesEnabled = (enabled: boolean): Promise<void> =>
  updateSectionChannels(NOTIFICATION_SECTIONS.MARKETING, {
    pushNotificationsEnabled: enabled,
    inAppNotificationsEnabled: enabled,
  });

let contentPreviewToken: string | null = null;
const previewListeners = new Set<(token: string | null) => void>();

/** Sets the token that makes the content service show unpublished content, until the app ends. */
export function setContentPreviewToken(token: string | null): void {
  if (token === contentPreviewToken) return;
  contentPreviewToken = token;
  for (const listener of previewListeners) listener(token);
}

export const getContentPreviewToken = (): string | null => contentPreviewToken;

export function subscribeToContentPreviewToken(listener: (token: string | null) => void): () => void {
  previewListeners.add(listener);
  return () => {
    previewListeners.delete(listener);
  };
}
