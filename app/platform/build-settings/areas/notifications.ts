import { type AreaSettings, environmentKind, world } from '../environment';

export const notificationsSettings = {
  notificationsUrl: [process.env.EXPO_PUBLIC_NOTIFICATIONS_URL, `${world}/notifications`],
  pushUrl: [process.env.EXPO_PUBLIC_PUSH_URL, `${world}/push`],
  priceAlertsUrl: [process.env.EXPO_PUBLIC_PRICE_ALERTS_URL, `${world}/price-alerts`],
} satisfies AreaSettings;

const isLocal = environmentKind === 'local';

/** The service for announcements of new features. Without a name and a key for it, there are none. */
export const announcementsSettings = {
  url: process.env.EXPO_PUBLIC_CONTENT_URL || (isLocal ? `${world}/content` : ''),
  spaceId: process.env.EXPO_PUBLIC_CONTENT_SPACE || (isLocal ? 'vornel' : ''),
  accessToken: process.env.EXPO_PUBLIC_CONTENT_KEY || (isLocal ? 'content-key-for-local-runs' : ''),
} as const;

/**
 * The google-services.json of the push project, used by the build. Without it, a closed wallet receives no push
 * notifications.
 */
export const pushServicesFile = process.env.EXPO_PUBLIC_PUSH_SERVICES_FILE || undefined;
