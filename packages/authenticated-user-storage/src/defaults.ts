/*
 * Both defaults are the same object, so changing one in place would also change the other.
 */
import type { NotificationChannels } from './types';

const everywhere: NotificationChannels = { pushNotificationsEnabled: true, inAppNotificationsEnabled: true };

export const DEFAULT_PRICE_ALERT_PREFERENCES = everywhere;
export const DEFAULT_AGENTIC_CLI_PREFERENCES = everywhere;
export const ASSETS_WATCHLIST_MAX_ASSETS = 100;
