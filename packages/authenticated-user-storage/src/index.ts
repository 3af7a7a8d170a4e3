/** Stores settings with the user's profile at the back end: watchlist, alerts, notifications. */

export { AuthenticatedUserStorageService } from './AuthenticatedUserStorageService';
export {
  ASSETS_WATCHLIST_MAX_ASSETS,
  DEFAULT_AGENTIC_CLI_PREFERENCES,
  DEFAULT_PRICE_ALERT_PREFERENCES,
} from './defaults';
export {
  type AssetsWatchlist,
  type AuthenticatedUserStorageServiceActions,
  type AuthenticatedUserStorageServiceMessenger,
  type AuthenticatedUserStorageServiceMethods,
  type DocumentChange,
  type NotificationChannels,
  type NotificationPreferences,
  type StoredDelegation,
  serviceName,
} from './types';
