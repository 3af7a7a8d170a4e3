/** Keeps the notifications and their settings, and registers the phone for push messages. */

export {
  ACCOUNTS_UPDATE_DEBOUNCE_TIME_MS,
  defaultState,
  NotificationServicesController,
} from './NotificationServicesController';
export {
  buildFreshPreferences,
  NOTIFICATION_SECTIONS,
  type NotificationSection,
  readSectionChannels,
} from './preferences';
export {
  getDefaultPushControllerState,
  NotificationServicesPushController,
} from './push/NotificationServicesPushController';
export {
  getRegistrationTokenMetadata,
  type PushAnalyticsPayload,
  REGISTRATION_TOKENS_ENDPOINT,
  toPushAnalyticsPayload,
} from './push/registration';
export type * from './push/types';
export {
  getNotificationSubtype,
  isFeatureAnnouncementRead,
  isOnChainNotification,
  NOTIFICATION_API_TRIGGER_TYPES_SET,
  processAndFilterNotifications,
  processAPINotifications,
  processFeatureAnnouncement,
  processMoxelNotification,
  processNotification,
  safeProcessNotification,
  sortNotifications,
} from './records/processing';
export {
  createMockApiNotifications,
  createMockMoxelNotification,
  createMockNotificationERC20Received,
  createMockNotificationERC20Sent,
  createMockNotificationERC721Received,
  createMockNotificationERC721Sent,
  createMockNotificationERC1155Received,
  createMockNotificationERC1155Sent,
  createMockNotificationEthReceived,
  createMockNotificationEthSent,
  createMockNotificationLidoReadyToBeWithdrawn,
  createMockNotificationLidoStakeCompleted,
  createMockNotificationLidoWithdrawalCompleted,
  createMockNotificationLidoWithdrawalRequested,
  createMockNotificationNembraSwapsCompleted,
  createMockNotificationRocketPoolStakeCompleted,
  createMockNotificationRocketPoolUnStakeCompleted,
  createMockPlatformNotification,
} from './records/samples';
export type * from './records/types';
export { TRIGGER_TYPES, type TriggerType } from './records/types';
export {
  createPerpOrderNotification,
  getNotificationsApiConfigCached,
  makeApiCall,
  markNotificationsAsRead,
  PERPS_API_CREATE_ORDERS,
} from './services/requests';
export type * from './types';
