export const NotificationTypes = { TRANSACTION: 'transaction', SIMPLE: 'simple' } as const;

/** The states of a transaction that a toast can show. */
export const NotificationTransactionTypes = {
  pending: 'pending',
  pending_deposit: 'pending_deposit',
  pending_withdrawal: 'pending_withdrawal',
  success: 'success',
  speedup: 'speedup',
  success_withdrawal: 'success_withdrawal',
  success_deposit: 'success_deposit',
  error: 'error',
  cancelled: 'cancelled',
  received: 'received',
  received_payment: 'received_payment',
} as const;

export type TransactionNotificationStatus = keyof typeof NotificationTransactionTypes;

export type NotificationStatus =
  | TransactionNotificationStatus
  | 'eth_received'
  | 'import_success'
  | 'simple_notification'
  | 'simple_notification_rejected';

/** The actions of a press on one of the phone's notifications. */
export const PressActionId = {
  OPEN_HOME: 'open-home-press-action-id',
  OPEN_NOTIFICATIONS_VIEW: 'open-notifications-view-press-action-id',
} as const;
export const LAUNCH_ACTIVITY = 'default';

/** The kinds of fields in a notification's details. */
export const ModalFieldType = {
  ASSET: 'ModalField-Asset',
  ADDRESS: 'ModalField-Address',
  ANNOUNCEMENT_DESCRIPTION: 'ModalField-AnnouncementDescription',
  TRANSACTION: 'ModalField-Transaction',
  STAKING_PROVIDER: 'ModalField-StakingProvider',
  NETWORK_FEE: 'ModalField-NetworkFee',
  NETWORK: 'ModalField-Network',
  NFT_IMAGE: 'ModalField-NFTImage',
  NFT_COLLECTION_IMAGE: 'ModalField-NFTCollectionImage',
  SWAP_RATE: 'ModalField-SwapsRate',
  MOXEL_INTERFACE: 'ModalField-MoxelInterface',
} as const;
export const ModalFooterType = {
  BLOCK_EXPLORER: 'ModalFooter-BlockExplorer',
  ANNOUNCEMENT_CTA: 'ModalFooter-AnnouncementCta',
} as const;
export const ModalHeaderType = {
  NFT_IMAGE: 'ModalHeader-NFTImage',
  ANNOUNCEMENT_IMAGE: 'ModalHeader-AnnouncementImage',
} as const;

/**
 * The notification storage, its keys, and constants of the push code. Never change a value: users' phones store them.
 */
export const STORAGE_IDS = {
  NOTIFICATIONS: 'notifications',
  GLOBAL_PUSH_NOTIFICATION_SETTINGS: 'globalNotificationSettings',
  QX_FCM_TOKEN: 'nembraFcmToken',
  PUSH_NOTIFICATIONS_PROMPT_COUNT: 'pushNotificationsPromptCount',
  PUSH_NOTIFICATIONS_PROMPT_TIME: 'pushNotificationsPromptTime',
  DEVICE_ID_STORAGE_KEY: 'pns:deviceId',
  DEFAULT_NOTIFICATION_CHANNEL_ID: 'DEFAULT_NOTIFICATION_CHANNEL_ID',
  ANNOUNCEMENT_NOTIFICATION_CHANNEL_ID: 'ANNOUNCEMENT_NOTIFICATION_CHANNEL_ID',
  DEFAULT_PUSH_NOTIFICATION_CHANNEL_PRIORITY: 'high',
  REQUEST_PERMISSION_ASKED: 'REQUEST_PERMISSION_ASKED',
  REQUEST_PERMISSION_GRANTED: 'REQUEST_PERMISSION_GRANTED',
  PUSH_OS_PERMISSION_GRANTED_LAST_RESULT: 'pushOsPermissionGrantedLastResult',
  NOTIFICATION_DATE_FORMAT: 'DD/MM/YYYY HH:mm:ss',
  NOTIFICATIONS_SETTINGS: 'notifications-settings',
  PN_USER_STORAGE: 'pnUserStorage',
} as const;

export const STORAGE_TYPES = { STRING: 'string', BOOLEAN: 'boolean', NUMBER: 'number', OBJECT: 'object' } as const;
type StorageType = (typeof STORAGE_TYPES)[keyof typeof STORAGE_TYPES];

const TYPES_BY_KEY: ReadonlyMap<string, StorageType> = new Map<string, StorageType>([
  [STORAGE_IDS.NOTIFICATIONS, STORAGE_TYPES.OBJECT],
  [STORAGE_IDS.GLOBAL_PUSH_NOTIFICATION_SETTINGS, STORAGE_TYPES.OBJECT],
  [STORAGE_IDS.QX_FCM_TOKEN, STORAGE_TYPES.OBJECT],
  [STORAGE_IDS.NOTIFICATIONS_SETTINGS, STORAGE_TYPES.OBJECT],
  [STORAGE_IDS.PN_USER_STORAGE, STORAGE_TYPES.OBJECT],
  [STORAGE_IDS.PUSH_NOTIFICATIONS_PROMPT_COUNT, STORAGE_TYPES.NUMBER],
  [STORAGE_IDS.REQUEST_PERMISSION_ASKED, STORAGE_TYPES.BOOLEAN],
  [STORAGE_IDS.REQUEST_PERMISSION_GRANTED, STORAGE_TYPES.BOOLEAN],
  [STORAGE_IDS.PUSH_OS_PERMISSION_GRANTED_LAST_RESULT, STORAGE_TYPES.BOOLEAN],
]);

/** The type of the value that is stored under a key. */
export const mapStorageTypeToIds = (key: string): StorageType => TYPES_BY_KEY.get(key) ?? STORAGE_TYPES.STRING;
