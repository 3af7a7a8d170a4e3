import type { AppPhase } from '~/platform/app-state/types';
import type { BiometricKind } from '~/platform/biometrics/types';
import type { CameraAccess } from '~/platform/camera/types';
import type { NotificationPermission } from '~/platform/notifications/types';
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
  /** The Google account that the phone is signed in to, if any. */
  googleAccount: string;
  /** Whether the phone has a wallet of its own, and the last digits of the cards in it. */
  hasWallet: boolean;
  walletCards: string[];
  isBluetoothOn: boolean;
  /** Whether the owner lets the app look for devices near the phone. */
  mayUseBluetooth: boolean;
  isOnline: boolean;
  /** The system that the phone runs, such as an old iOS. */
  system: { name: string; version: string };
  appPhase: AppPhase;
  clipboard: string;
  /** Every call to secure storage fails with this code. */
  secureStorageError: SecureStorageErrorCode | undefined;
  isFileStorageFailing: boolean;
  /** Who forbids screenshots now; to be looked at rather than set. */
  screenCaptureForbiddenBy: string[];
  /** Whether the app lets the screen follow the device; to be looked at, too. */
  mayRotate: boolean;
  notificationPermission: NotificationPermission;
  /** What the owner answers when the phone asks about notifications. */
  allowsNotifications: boolean;
  /** The ids of the channels that the owner has switched off. */
  blockedChannels: string[];
  /** The number on the app's icon. */
  badgeCount: number;
  /** By which the push service finds the phone; it may change at any time. */
  pushToken: string;
  /** What lies in the phone's tray, the newest first; to be looked at and pressed. */
  shownPushes: ShownPush[];
};

export type ShownPush = { id: string; title: string; message: string; data: Record<string, string> };

export type SimulatedPhone = {
  readonly settings: Readonly<PhoneSettings>;
  /** The settings outlast a reload of the page, as those of a phone outlast a restart of the app. */
  set(changes: Partial<PhoneSettings>): void;
  restoreDefaults(): void;
  /** Another app opens a URL of this one. */
  openLink(url: string): void;
  onChange(listener: () => void): () => void;
  onLink(listener: (url: string) => void): () => void;
  /** Puts the app in front, with the notification that the owner has pressed. */
  pressPush(id: string): void;
  /** Also called for a press that nobody has heard yet. */
  onPushPress(listener: (push: ShownPush) => void): () => void;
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
