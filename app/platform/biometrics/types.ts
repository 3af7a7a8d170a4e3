export type BiometricKind = 'fingerprint' | 'face' | 'iris';

export type BiometricsStatus = {
  /** What the hardware can recognise, whether or not the owner has set it up. */
  kinds: BiometricKind[];
  isEnrolled: boolean;
  isPasscodeSet: boolean;
};

export type BiometricsPrompt = {
  title: string;
  cancelLabel: string;
  /** Offers the device passcode as another way. */
  allowPasscode?: boolean;
};

/** refused: not recognised, or too many attempts. unavailable: nothing is set up that could answer. */
export type BiometricsOutcome = 'accepted' | 'refused' | 'cancelled' | 'unavailable';

export type Biometrics = {
  getStatus(): Promise<BiometricsStatus>;
  /** Asks the owner. It proves presence only; a secret that needs it belongs in secure storage. */
  authenticate(prompt: BiometricsPrompt): Promise<BiometricsOutcome>;
};
