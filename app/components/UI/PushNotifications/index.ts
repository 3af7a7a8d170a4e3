export { CliLoginPushNudgeListener, useCliLoginPushNudge } from './CliLoginPushNudgeListener';
export { PushNotificationPermissionFallback } from './PushNotificationPermissionFallback';
export { pushPrePromptSheet } from './prePromptHomeSheet';
export { SwitchOnSheet } from './SwitchOnSheet';
