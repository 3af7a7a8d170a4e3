/*
 * Translates between the phone's authentication library and the app's own few words for kinds and
 * outcomes. `getStatus` combines two queries about the hardware and the enrolment, while
 * `authenticate` shows the prompt and never rejects: errors that the library returns go through
 * `toOutcome`, and a thrown one becomes `unavailable`.
 */
import * as LocalAuthentication from 'expo-local-authentication';
import type { BiometricKind, Biometrics, BiometricsOutcome } from './types';

export type { BiometricKind, Biometrics, BiometricsOutcome, BiometricsPrompt, BiometricsStatus } from './types';

const { AuthenticationType, SecurityLevel } = LocalAuthentication;

/**
 * Typed as a full record, so a kind that is added to the library's enum fails type checking until
 * it is mapped here.
 */
const KINDS: Record<LocalAuthentication.AuthenticationType, BiometricKind> = {
  [AuthenticationType.FINGERPRINT]: 'fingerprint',
  [AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [AuthenticationType.IRIS]: 'iris',
};

export const biometrics: Biometrics = {
  async getStatus() {
    const [types, level] = await Promise.all([
      LocalAuthentication.supportedAuthenticationTypesAsync(),
      LocalAuthentication.getEnrolledLevelAsync(),
    ]);
    return {
      kinds: types.map((type) => KINDS[type]),
      // Secure storage does not accept weak biometrics, such as face recognition with a plain camera.
      isEnrolled: level === SecurityLevel.BIOMETRIC_STRONG,
      isPasscodeSet: level !== SecurityLevel.NONE,
    };
  },

  async authenticate({ title, cancelLabel, allowPasscode = false }) {
    try {
      const result = await LocalAuthentication.authenticateAsync({
        promptMessage: title,
        cancelLabel,
        disableDeviceFallback: !allowPasscode,
        // Android 10 and older crash if strong biometrics are combined with the passcode.
        biometricsSecurityLevel: allowPasscode ? 'weak' : 'strong',
      });
      return result.success ? 'accepted' : toOutcome(result.error);
    } catch {
      // There is no window that could show the prompt.
      return 'unavailable';
    }
  },
};

function toOutcome(error: LocalAuthentication.LocalAuthenticationError): BiometricsOutcome {
  switch (error) {
    // These end the prompt without a verdict on the user. Choosing the fallback button also counts
    // as cancelling.
    case 'user_cancel':
    case 'app_cancel':
    case 'system_cancel':
    case 'user_fallback':
    case 'timeout':
      return 'cancelled';
    case 'not_enrolled':
    case 'not_available':
    case 'passcode_not_set':
      return 'unavailable';
    // Whatever is not listed above counts as refused, such as a failed recognition or a lockout
    // after too many attempts.
    default:
      return 'refused';
  }
}
