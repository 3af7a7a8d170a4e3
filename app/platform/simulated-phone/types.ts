import type { AppPhase } from '~/platform/app-state/types';
import type { BiometricKind } from '~/platform/biometrics/types';
import type { CameraAccess } from '~/platform/camera/types';
import type { NotificationPermission } from '~/platform/notifications/types';
import type { SecureStorageErrorCode } from '~/platform/secure-storage/types';

/** The state of the simulated phone, which tests and drivers can change. */
export type PhoneSettings = {
  biometricKinds: BiometricKind[];
  isBiometricsEnrolled: boolean;
  isPasscodeSet: boolean;
  /** How the user responds when the phone asks for a fingerprint or the passcode. */
  owner: 'accepts' | 'refuses' | 'cancels';
  /** The result of asking for the camera. */
  cameraAccess: CameraAccess;
  /** The text of the QR code in front of the camera. */
  codeInSight: string;
  /** The Google account that the phone is signed in to, if any. */
  googleAccount: string;
  /** Whether the phone has its own wallet, and the last digits of its cards. */
  hasWallet: boolean;
  walletCards: string[];
  isBluetoothOn: boolean;
  /** Whether the user allows the app to search for nearby devices. */
  mayUseBluetooth: boolean;
  isOnline: boolean;
  /** The phone's operating system, such as an old iOS. */
  system: { name: string; version: string };
  appPhase: AppPhase;
  clipboard: string;
  /** Whether the copied text is marked as a secret. Read-only for tests. */
  isClipboardSecret: boolean;
  /** Every call to secure storage fails with this code. */
  secureStorageError: SecureStorageErrorCode | undefined;
  isFileStorageFailing: boolean;
  /** The screens that currently forbid screenshots. Read-only for tests. */
  screenCaptureForbiddenBy: string[];
  /** Whether the app lets the screen rotate. Read-only for tests. */
  mayRotate: boolean;
  notificationPermission: NotificationPermission;
  /** The user's answer when the phone asks to allow notifications. */
  allowsNotifications: boolean;
  /** The ids of the notification channels that the user has switched off. */
  blockedChannels: string[];
  /** The number on the app's icon. */
  badgeCount: number;
  /** The phone's token at the push service, which may change at any time. */
  pushToken: string;
  /** The notifications in the phone's tray, newest first. Tests can read and press them. */
  shownPushes: ShownPush[];
};

export type ShownPush = { id: string; title: string; message: string; data: Record<string, string> };

export type SimulatedPhone = {
  readonly settings: Readonly<PhoneSettings>;
  /** Changes the phone's state. It is kept when the page reloads, which simulates a restart of the app. */
  set(changes: Partial<PhoneSettings>): void;
  restoreDefaults(): void;
  /** Simulates that another app opens a link of this app. */
  openLink(url: string): void;
  onChange(listener: () => void): () => void;
  onLink(listener: (url: string) => void): () => void;
  /** Simulates that the user presses a notification, which opens the app. */
  pressPush(id: string): void;
  /** Also called for an earlier press that no listener has received yet. */
  onPushPress(listener: (push: ShownPush) => void): () => void;
  /** Simulates an authentication prompt with the allowed methods. */
  askOwner(ways: { biometrics: boolean; passcode: boolean }): 'accepted' | 'refused' | 'cancelled' | 'unavailable';
};

/** Stores texts on the simulated phone's disk. Writes are atomic. */
export type DiskFolder = {
  read(name: string): Promise<string | undefined>;
  write(name: string, text: string): Promise<void>;
  remove(name: string): Promise<void>;
  names(): Promise<string[]>;
};
