import { type RouteName, RouteNames } from '~/navigation/routes';

const { ONBOARDING } = RouteNames.CARD;

const STEPS: Record<string, RouteName | undefined> = {
  PHONE_NUMBER: ONBOARDING.SET_PHONE_NUMBER,
  VERIFICATION: ONBOARDING.VERIFY_IDENTITY,
  PERSONAL_INFORMATION: ONBOARDING.PERSONAL_DETAILS,
  PHYSICAL_ADDRESS: ONBOARDING.PHYSICAL_ADDRESS,
  CONSENT: ONBOARDING.CONSENT,
};

type Standing = {
  phase?: string | null;
  verificationState?: string | null;
  /** Without it no code can be sent to a phone, so the email address is confirmed again. */
  contactVerificationId?: string | null;
};

/** Returns the step at which an earlier application continues. */
export function findOnboardingStep({ phase, verificationState, contactVerificationId }: Standing): RouteName {
  const step = STEPS[phase?.toUpperCase() ?? ''] ?? ONBOARDING.SIGN_UP;
  if (step === ONBOARDING.SET_PHONE_NUMBER && !contactVerificationId) return ONBOARDING.SIGN_UP;
  if (step !== ONBOARDING.VERIFY_IDENTITY) return step;
  if (verificationState === 'PENDING') return ONBOARDING.VERIFYING_VERIFF_KYC;
  return verificationState === 'REJECTED' ? ONBOARDING.KYC_FAILED : step;
}
