export const SeedlessOnboardingControllerErrorType = {
  AuthenticationError: 'SeedlessOnboardingControllerError - Authentication error',
  /** The typed password still opens the keys on this phone, but another device has replaced it. */
  PasswordRecentlyUpdated: 'SeedlessOnboardingControllerError - Password was recently updated',
} as const;
export type SeedlessOnboardingControllerErrorType =
  (typeof SeedlessOnboardingControllerErrorType)[keyof typeof SeedlessOnboardingControllerErrorType];

/** Thrown for a failed social login, or for a wrong or outdated password behind it. */
export class SeedlessOnboardingControllerError extends Error {
  override readonly name = 'SeedlessOnboardingControllerError';

  constructor(
    readonly type: SeedlessOnboardingControllerErrorType,
    message: string = type,
  ) {
    super(message);
  }
}
