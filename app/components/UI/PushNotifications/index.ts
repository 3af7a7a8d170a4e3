export { CliLoginPushNudgeListener, useCliLoginPushNudge } from './CliLoginPushNudgeListener';
export { PushNotificationPermissionFallback } from './PushNotificationPermissionFallback';
