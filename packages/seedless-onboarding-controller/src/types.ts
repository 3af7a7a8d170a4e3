import type { ControllerGetStateAction, ControllerStateChangeEvent, Messenger } from '@nembra/controller-host';

/** A secret that is known to be in the social-login backup. */
export type SocialBackupMetadata = { keyringId?: string; hash: string; type: string };

export type SeedlessOnboardingControllerState = {
  /** The encrypted keys of the backup. It is there exactly when the wallet belongs to a social login. */
  vault?: string;
  socialBackupsMetadata: SocialBackupMetadata[];
  isSeedlessOnboardingUserAuthenticated: boolean;
  migrationVersion: number;
  authConnection?: string;
  userId?: string;
  socialLoginEmail?: string;
  /** What the last look for a password changed on another device has found. */
  passwordOutdatedCache?: { isExpiredPwd: boolean; timestamp: number };
};

export type SeedlessOnboardingControllerActions = ControllerGetStateAction<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerState
>;
export type SeedlessOnboardingControllerEvents = ControllerStateChangeEvent<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerState
>;
export type SeedlessOnboardingControllerMessenger = Messenger<
  'SeedlessOnboardingController',
  SeedlessOnboardingControllerActions,
  SeedlessOnboardingControllerEvents
>;
