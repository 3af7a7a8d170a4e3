import type { AppPhase } from '~/platform/app-state/types';
import type { BiometricKind } from '~/platform/biometrics/types';
import type { CameraAccess } from '~/platform/camera/types';
import type { SecureStorageErrorCode } from '~/platform/secure-storage/types';

/** What a test or a driver may change about the phone that the browser stands in for. */
export type PhoneSettings = {
  biometricKinds: BiometricKind[];
  isBiometricsEnrolled: boolean;
  isPasscodeSet: boolean;
  /** What the owner does whenever the phone asks for a fingerprint or the passcode. */
  owner: 'accepts' | 'refuses' | 'cancels';
  /** What comes of asking for the camera. */
  cameraAccess: CameraAccess;
  /** The text of the QR code that is held before the camera. */
  codeInSight: string;
  isBluetoothOn: boolean;
  /** Whether the owner lets the app look for devices near the phone. */
  mayUseBluetooth: boolean;
  isOnline: boolean;
  appPhase: AppPhase;
  clipboard: string;
  /** Every call to secure storage fails with this code. */
  secureStorageError: SecureStorageErrorCode | undefined;
  isFileStorageFailing: boolean;
  /** Who forbids screenshots now; to be looked at rather than set. */
  screenCaptureForbiddenBy: string[];
  /** Whether the app lets the screen follow the device; to be looked at, too. */
  mayRotate: boolean;
};

export type SimulatedPhone = {
  readonly settings: Readonly<PhoneSettings>;
  /** The settings outlast a reload of the page, as those of a phone outlast a restart of the app. */
  set(changes: Partial<PhoneSettings>): void;
  restoreDefaults(): void;
  /** Another app opens a URL of this one. */
  openLink(url: string): void;
  onChange(listener: () => void): () => void;
  onLink(listener: (url: string) => void): () => void;
  /** Whether the owner lets this through, by one of the allowed ways. */
  askOwner(ways: { biometrics: boolean; passcode: boolean }): 'accepted' | 'refused' | 'cancelled' | 'unavailable';
};

/** Texts on the phone's disk. A text is replaced as a whole or not at all. */
export type DiskFolder = {
  read(name: string): Promise<string | undefined>;
  write(name: string, text: string): Promise<void>;
  remove(name: string): Promise<void>;
  names(): Promise<string[]>;
};
