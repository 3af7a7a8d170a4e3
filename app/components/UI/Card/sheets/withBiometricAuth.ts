import type { RefObject } from 'react';
import { type ToastRef, ToastVariants } from '~/component-library/components/Toast';
import { ReauthenticateErrorType } from '~/constants/authentication';
import { strings } from '~/locales/i18n';
import { navigateWithDetails } from '~/util/navigation/navUtils';
import { createPasswordBottomSheetNavigationDetails } from './navigationDetails';

type BiometricGateRequest = {
  /** Authenticates the wallet's owner. */
  reauthenticate(): Promise<unknown>;
  navigation: Parameters<typeof navigateWithDetails>[0];
  toastRef?: RefObject<ToastRef | null>;
  onSuccess(): Promise<void>;
  passwordDescription?: string;
};

/** Runs `onSuccess` after the wallet's owner has authenticated. Never fails: errors are shown here. */
export async function withBiometricAuth(request: BiometricGateRequest): Promise<void> {
  const { reauthenticate, navigation, toastRef, onSuccess, passwordDescription } = request;
  try {
    await reauthenticate();
    await onSuccess();
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    if (message.includes(ReauthenticateErrorType.PASSWORD_NOT_SET_WITH_BIOMETRICS)) {
      const params = { onSuccess, ...(passwordDescription && { description: passwordDescription }) };
      navigateWithDetails(navigation, createPasswordBottomSheetNavigationDetails(params));
      return;
    }
    // The user has cancelled.
    if (message.includes(ReauthenticateErrorType.BIOMETRIC_ERROR)) return;
    toastRef?.current?.showToast({
      variant: ToastVariants.Icon,
      iconName: 'Warning',
      labelOptions: [{ label: strings('card.card_home.biometric_verification_required') }],
      hasNoTimeout: false,
    });
  }
}
