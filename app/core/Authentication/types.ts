import type { AuthenticationType } from '~/constants/authentication';
import type { BiometricKind } from '~/platform/biometrics/types';

export type AuthData = {
  currentAuthType: AuthenticationType;
  /** Empty when the phone offers none. */
  availableBiometryType?: BiometricKind;
};

export type NewWalletAuthData = Pick<AuthData, 'currentAuthType'>;

export type LoginSettings = { osAuthEnabled: boolean; allowLoginWithRememberMe: boolean };

/** What the phone and the settings allow. */
export type AuthCapabilities = {
  availableBiometryType?: BiometricKind;
  isPasscodeSet: boolean;
  /** The type by which the phone can release the password; absent when it has neither biometry nor a passcode. */
  osAuthType?: AuthenticationType;
  /** The type that the settings ask for. */
  authType: AuthenticationType;
};

export type UnlockOptions = {
  /** The typed password; without one the stored password is used. */
  password?: string;
  /** Hears the stored password, so that a backup can be tried without asking the owner twice. */
  onPasswordReleased?: (password: string) => void;
};

export type LockOptions = {
  /** False switches the remember-me setting off. */
  allowRememberMe?: boolean;
  /** Delete the stored password. */
  reset?: boolean;
  /** Told to the login screen. */
  locked?: boolean;
  navigateToLogin?: boolean;
};
