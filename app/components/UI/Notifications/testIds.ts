export const NotificationsViewSelectorsIDs = {
  NOTIFICATIONS_CONTAINER: 'notifications-container',
  NO_NOTIFICATIONS_CONTAINER: 'no-notifications-container',
  DISABLED_NOTIFICATIONS_CONTAINER: 'disabled-notifications-container',
  DISABLED_NOTIFICATIONS_ICON: 'disabled-notifications-icon',
  ENABLE_NOTIFICATIONS_BUTTON: 'notifications-enable-button',
  LOADING: 'notifications-loading',
  MARK_ALL_AS_READ: 'notifications-mark-all-as-read',
} as const;

export const NotificationMenuViewSelectorsIDs = {
  TITLE: 'notification-menu-view-title',
  COG_WHEEL: 'notification-menu-view-cog-wheel',
  CLOSE_BUTTON: 'notification-menu-view-close-button',
  ITEM: (id: string) => `notification-menu-view-item-${id}`,
  ITEM_LIST_SCROLLVIEW: 'notification-menu-scroll-view',
} as const;

export const NotificationDetailsViewSelectorsIDs = {
  TITLE: 'notification-details-header-title',
  BACK_BUTTON: 'notification-details-back-button',
} as const;

export const NETWORK_FEE_FIELD_TESTID = 'network-fee-field';
