export { BaseNotification, type BaseNotificationProps } from './BaseNotification';
export { Notification } from './Notification';
export { BaseNotificationTestIds } from './testIds';
