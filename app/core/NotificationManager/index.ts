export { handleShowNotification } from './handleShowNotification';
export { NotificationManager as default } from './NotificationManager';
export * from './skipPredicates';
