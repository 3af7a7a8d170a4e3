import type { NotificationChannels } from '@nembra/authenticated-user-storage';

type Channels = Partial<NotificationChannels> | undefined;

export const areTradingSignalsChannelsEnabled = (preferences: Channels): boolean =>
  preferences?.pushNotificationsEnabled === true || preferences?.inAppNotificationsEnabled === true;

export const areTradingSignalsChannelsDisabled = (preferences: Channels): boolean =>
  !areTradingSignalsChannelsEnabled(preferences);
