export const SeedlessOnboardingControllerErrorType = {
  AuthenticationError: 'SeedlessOnboardingControllerError - Authentication error',
  /** The typed password still opens the keys on this phone, but it is no longer the wallet's. */
  PasswordRecentlyUpdated: 'SeedlessOnboardingControllerError - Password was recently updated',
} as const;
export type SeedlessOnboardingControllerErrorType =
  (typeof SeedlessOnboardingControllerErrorType)[keyof typeof SeedlessOnboardingControllerErrorType];

/** What is wrong with a social login, or with the password behind it. */
export class SeedlessOnboardingControllerError extends Error {
  override readonly name = 'SeedlessOnboardingControllerError';

  constructor(
    readonly type: SeedlessOnboardingControllerErrorType,
    message: string = type,
  ) {
    super(message);
  }
}
