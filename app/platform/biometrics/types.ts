export type BiometricKind = 'fingerprint' | 'face' | 'iris';

export type BiometricsStatus = {
  /** What the hardware supports, even if the user has not set it up. */
  kinds: BiometricKind[];
  isEnrolled: boolean;
  isPasscodeSet: boolean;
};

export type BiometricsPrompt = {
  title: string;
  cancelLabel: string;
  /** Also accepts the device passcode. */
  allowPasscode?: boolean;
};

/**
 * refused: not recognised, or too many attempts. unavailable: the user has set up neither biometrics nor a passcode.
 */
export type BiometricsOutcome = 'accepted' | 'refused' | 'cancelled' | 'unavailable';

export type Biometrics = {
  getStatus(): Promise<BiometricsStatus>;
  /**
   * Asks the user to authenticate. This only proves that the user is present; to protect a secret, use secure storage.
   */
  authenticate(prompt: BiometricsPrompt): Promise<BiometricsOutcome>;
};
