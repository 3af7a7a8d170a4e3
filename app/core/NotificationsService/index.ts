export { NotificationsService } from './NotificationsService';
export {
  getPushPermissionStatus,
  isPushPermissionGranted,
  isPushPermissionPromptable,
  type PushPermissionStatus,
  requestPushPermissions,
} from './pushPermission';
export {
  type NativePushPermissionStatus,
  resolveNativePushPermissionEnabled,
  resolveNativePushPermissionStatus,
  resolvePushNotificationStatus,
} from './statusResolvers';
export { syncPushNotificationOsPermission } from './syncPushNotificationOsPermission';
