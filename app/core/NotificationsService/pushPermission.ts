import { pushOsPromptRequested } from '~/actions/pushPermission';
import { STORAGE_IDS } from '~/constants/notifications';
import { ReduxService } from '~/core/redux/ReduxService';
import { phoneNotifications } from '~/platform/notifications';
import { hasTestOverrides } from '~/util/environment';
import { qxStorage } from '~/util/notifications';
import { createNotificationChannels } from './channels';

const { PUSH_NOTIFICATIONS_PROMPT_COUNT, PUSH_NOTIFICATIONS_PROMPT_TIME } = STORAGE_IDS;
const { REQUEST_PERMISSION_ASKED, REQUEST_PERMISSION_GRANTED, PUSH_OS_PERMISSION_GRANTED_LAST_RESULT } = STORAGE_IDS;

export type PushPermissionStatus = 'granted' | 'denied' | 'undetermined';

export async function getPushPermissionStatus(): Promise<PushPermissionStatus> {
  if (hasTestOverrides) return 'granted';
  const { status } = await phoneNotifications.readPermission();
  if (status === 'authorized' || status === 'provisional') return 'granted';
  return status === 'denied' ? 'denied' : 'undetermined';
}

export async function isPushPermissionGranted(): Promise<boolean> {
  return (await getPushPermissionStatus()) === 'granted';
}

/** Whether the phone can still prompt its owner. After a refusal, only its settings can change the permission. */
export async function isPushPermissionPromptable(): Promise<boolean> {
  return (await phoneNotifications.readPermission()).canAsk;
}

/** Shows the phone's permission prompt, if it still can. */
export async function requestPushPermissions(): Promise<boolean> {
  // Android shows the prompt only for an app that has a channel.
  await createNotificationChannels();
  if (await isPushPermissionPromptable()) {
    ReduxService.store.dispatch(pushOsPromptRequested());
    qxStorage.saveLocal(REQUEST_PERMISSION_ASKED, true);
    qxStorage.saveLocal(
      PUSH_NOTIFICATIONS_PROMPT_COUNT,
      Number(qxStorage.getLocal(PUSH_NOTIFICATIONS_PROMPT_COUNT) ?? 0) + 1,
    );
    qxStorage.saveLocal(PUSH_NOTIFICATIONS_PROMPT_TIME, String(Date.now()));
    await phoneNotifications.requestPermission();
  }
  const isGranted = await isPushPermissionGranted();
  qxStorage.saveLocal(REQUEST_PERMISSION_GRANTED, isGranted);
  // `syncPushNotificationOsPermission` compares with this value to notice a change in the phone's settings.
  qxStorage.saveLocal(PUSH_OS_PERMISSION_GRANTED_LAST_RESULT, isGranted);
  return isGranted;
}
