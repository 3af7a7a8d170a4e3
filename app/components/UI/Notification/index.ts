export { BaseNotification, type BaseNotificationProps } from './BaseNotification';
export { Notification } from './Notification';
export * from './testIds';
