import {
  DEFAULT_AGENTIC_CLI_PREFERENCES,
  DEFAULT_PRICE_ALERT_PREFERENCES,
  type NotificationChannels,
  type NotificationPreferences,
} from '@nembra/authenticated-user-storage';
import { isObject } from '@nembra/primitives';
import { isOnChainNotification } from './records/processing';
import { type RawNotification, TRIGGER_TYPES } from './records/types';

/** The subjects that people switch on and off, as they are named in the stored preferences: add, never change. */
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

/** What a user who has just switched notifications on hears: all but marketing, which needs their consent. */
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
      inAppNotificationsEnabled: hasMarketingConsent || productAnnouncementEnabled,
    },
  };
}

/** On which channels a section notifies. What the document does not say is off. */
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

/** By the kind that the notification service gives what the product has to say. */
const SECTIONS_OF_PLATFORM: Readonly<Record<string, NotificationSection>> = {
  perps: NOTIFICATION_SECTIONS.PERPS,
  price_alert: NOTIFICATION_SECTIONS.PRICE_ALERTS,
  social_ai: NOTIFICATION_SECTIONS.SOCIAL_AI,
  agentic_cli: NOTIFICATION_SECTIONS.AGENTIC_CLI,
  marketing: NOTIFICATION_SECTIONS.MARKETING,
};

/** Whether the user wants to see it in the app. What belongs to no section cannot be switched off. */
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
