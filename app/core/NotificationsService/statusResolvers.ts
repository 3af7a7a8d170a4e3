/*
 * Tells whether pushes can reach this phone, from the phone's own permission and, where the caller
 * passes it in, the controller's setting. Nothing is kept between calls, so each one asks the
 * phone again. A read that fails counts as false, so the returned promises do not reject.
 */
import { isPushPermissionGranted, isPushPermissionPromptable } from './pushPermission';

export type NativePushPermissionStatus = { nativeOsPermissionEnabled: boolean; nativeOsPermissionPromptable: boolean };
type PushNotificationStatus = {
  controllerIsPushEnabled: boolean;
  /** True only if both the wallet's setting and the phone's permission allow pushes. */
  effectivePushEnabled: boolean;
  nativeOsPermissionEnabled: boolean;
};

const no = () => false;

export async function resolveNativePushPermissionStatus(): Promise<NativePushPermissionStatus> {
  // A granted permission leaves nothing to prompt for, so `isPushPermissionPromptable` is asked
  // only after a false answer, which may also come from a failed read.
  if (await resolveNativePushPermissionEnabled()) {
    return { nativeOsPermissionEnabled: true, nativeOsPermissionPromptable: false };
  }
  return {
    nativeOsPermissionEnabled: false,
    nativeOsPermissionPromptable: await isPushPermissionPromptable().catch(no),
  };
}

export const resolveNativePushPermissionEnabled = (): Promise<boolean> => isPushPermissionGranted().catch(no);

export async function resolvePushNotificationStatus({
  controllerIsPushEnabled,
}: Pick<PushNotificationStatus, 'controllerIsPushEnabled'>): Promise<PushNotificationStatus> {
  const nativeOsPermissionEnabled = await resolveNativePushPermissionEnabled();
  return {
    controllerIsPushEnabled,
    effectivePushEnabled: controllerIsPushEnabled && nativeOsPermissionEnabled,
    nativeOsPermissionEnabled,
  };
}
