import {
  DEFAULT_AGENTIC_CLI_PREFERENCES,
  DEFAULT_PRICE_ALERT_PREFERENCES,
  type NotificationChannels,
  type NotificationPreferences,
} from '@nembra/authenticated-user-storage';
import { isObject } from '@nembra/primitives';
import { isOnChainNotification } from './records/processing';
import { type RawNotification, TRIGGER_TYPES } from './records/types';

/**
 * The sections that users switch on and off. The values are stored in their preferences: add new ones, but never
 * change one.
 */
export const NOTIFICATION_SECTIONS = {
  WALLET_ACTIVITY: 'walletActivity',
  PRICE_ALERTS: 'priceAlerts',
  PERPS: 'perps',
  SOCIAL_AI: 'socialAI',
  AGENTIC_CLI: 'agenticCli',
  MARKETING: 'marketing',
} as const;
export type NotificationSection = (typeof NOTIFICATION_SECTIONS)[keyof typeof NOTIFICATION_SECTIONS];

const EVERYWHERE: NotificationChannels = { pushNotificationsEnabled: true, inAppNotificationsEnabled: true };

/**
 * The preferences after notifications are first switched on: everything except marketing, which needs the user's
 * consent.
 */
export function buildFreshPreferences(
  accounts: { address: string; enabled: boolean }[],
  hasMarketingConsent: boolean,
  productAnnouncementEnabled: boolean,
): NotificationPreferences {
  return {
    walletActivity: {
      ...EVERYWHERE,
      accounts: accounts.map(({ address, enabled }) => ({ address: address.toLowerCase(), enabled })),
    },
    priceAlerts: DEFAULT_PRICE_ALERT_PREFERENCES,
    perps: EVERYWHERE,
    socialAI: EVERYWHERE,
    agenticCli: DEFAULT_AGENTIC_CLI_PREFERENCES,
    marketing: {
      pushNotificationsEnabled: hasMarketingConsent,
      inAppNotificationsEnabled: hasMarketingConsent && productAnnouncementEnabled,
    },
  };
}

/** The channels on which a section notifies the user. Missing settings count as off. */
export function readSectionChannels(
  preferences: NotificationPreferences | null | undefined,
  section: string,
): NotificationChannels {
  const stored = preferences && Object.hasOwn(preferences, section) ? preferences[section] : undefined;
  const isOn = (channel: keyof NotificationChannels) => isObject(stored) && stored[channel] === true;
  return {
    pushNotificationsEnabled: isOn('pushNotificationsEnabled'),
    inAppNotificationsEnabled: isOn('inAppNotificationsEnabled'),
  };
}

/** The sections by the notification service's names for product notifications. */
const SECTIONS_OF_PLATFORM: Readonly<Record<string, NotificationSection>> = {
  perps: NOTIFICATION_SECTIONS.PERPS,
  price_alert: NOTIFICATION_SECTIONS.PRICE_ALERTS,
  social_ai: NOTIFICATION_SECTIONS.SOCIAL_AI,
  agentic_cli: NOTIFICATION_SECTIONS.AGENTIC_CLI,
  marketing: NOTIFICATION_SECTIONS.MARKETING,
};

/** Whether the user wants to see the notification in the app. One without a section cannot be switched off. */
export function isWantedInApp(notification: RawNotification, preferences: NotificationPreferences | null): boolean {
  const section = findSection(notification);
  return !section || readSectionChannels(preferences, section).inAppNotificationsEnabled;
}

function findSection(notification: RawNotification): NotificationSection | undefined {
  if (isOnChainNotification(notification)) return NOTIFICATION_SECTIONS.WALLET_ACTIVITY;
  if (notification.type !== TRIGGER_TYPES.PLATFORM) return undefined;
  const { notification_type: type } = notification;
  return Object.hasOwn(SECTIONS_OF_PLATFORM, type) ? SECTIONS_OF_PLATFORM[type] : undefined;
}
