import { type AreaSettings, environmentKind, world } from '../environment';

export const notificationsSettings = {
  notificationsUrl: [process.env.EXPO_PUBLIC_NOTIFICATIONS_URL, `${world}/notifications`],
  pushUrl: [process.env.EXPO_PUBLIC_PUSH_URL, `${world}/push`],
  priceAlertsUrl: [process.env.EXPO_PUBLIC_PRICE_ALERTS_URL, `${world}/price-alerts`],
} satisfies AreaSettings;

const isLocal = environmentKind === 'local';

/** Who writes what is new in the app. Without a name and a key for it there are no announcements. */
export const announcementsSettings = {
  url: process.env.EXPO_PUBLIC_CONTENT_URL || (isLocal ? `${world}/content` : ''),
  spaceId: process.env.EXPO_PUBLIC_CONTENT_SPACE || (isLocal ? 'vornel' : ''),
  accessToken: process.env.EXPO_PUBLIC_CONTENT_KEY || (isLocal ? 'content-key-for-local-runs' : ''),
} as const;

/** The push project's google-services.json, for the build. Without it nothing reaches a closed wallet. */
export const pushServicesFile = process.env.EXPO_PUBLIC_PUSH_SERVICES_FILE || undefined;
