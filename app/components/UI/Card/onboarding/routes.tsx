/*
 * Ties the route names of the onboarding steps to their components and renders them as one
 * navigator. ApplicantProvider wraps the whole stack, so steps such as the email confirmation can
 * read the applicant's credentials through useApplicant rather than from route params. The
 * navigator's screen table is also attached to the exported component, where it can be read
 * without rendering it.
 */
import { RouteNames } from '~/navigation/routes';
import { createStack, passParams } from '~/util/navigation/createStack';
import { ApplicantProvider } from './hooks/Applicant';
import { ImmersveOnboarding } from './immersve/ImmersveOnboarding';
import { ConfirmEmail } from './steps/ConfirmEmail';
import { ConfirmPhoneNumber } from './steps/ConfirmPhoneNumber';
import { Consent } from './steps/Consent';
import { KYCFailed } from './steps/KYCFailed';
import { OnboardingComplete } from './steps/OnboardingComplete';
import { PersonalDetails } from './steps/PersonalDetails';
import { PhysicalAddress } from './steps/PhysicalAddress';
import { ResumeOnboarding } from './steps/ResumeOnboarding';
import { SetPhoneNumber } from './steps/SetPhoneNumber';
import { SignUp } from './steps/SignUp';
import { VerifyIdentity } from './steps/VerifyIdentity';
import { VerifyingKyc } from './steps/VerifyingKyc';
import { Waitlist } from './steps/Waitlist';

const { ONBOARDING } = RouteNames.CARD;

/**
 * A route that findOnboardingStep can return needs an entry here, or an application could not
 * continue at it. RESUME alone gets initialParams, here passParams. Each component sits behind a
 * getComponent function, so the table refers to it without rendering anything.
 */
const Steps = createStack({
  [ONBOARDING.RESUME]: { getComponent: () => ResumeOnboarding, initialParams: passParams },
  [ONBOARDING.SIGN_UP]: { getComponent: () => SignUp },
  [ONBOARDING.WAITLIST]: { getComponent: () => Waitlist },
  [ONBOARDING.CONFIRM_EMAIL]: { getComponent: () => ConfirmEmail },
  [ONBOARDING.SET_PHONE_NUMBER]: { getComponent: () => SetPhoneNumber },
  [ONBOARDING.CONFIRM_PHONE_NUMBER]: { getComponent: () => ConfirmPhoneNumber },
  [ONBOARDING.VERIFY_IDENTITY]: { getComponent: () => VerifyIdentity },
  [ONBOARDING.VERIFYING_VERIFF_KYC]: { getComponent: () => VerifyingKyc },
  [ONBOARDING.KYC_FAILED]: { getComponent: () => KYCFailed },
  [ONBOARDING.PERSONAL_DETAILS]: { getComponent: () => PersonalDetails },
  [ONBOARDING.PHYSICAL_ADDRESS]: { getComponent: () => PhysicalAddress },
  [ONBOARDING.CONSENT]: { getComponent: () => Consent },
  [ONBOARDING.COMPLETE]: { getComponent: () => OnboardingComplete },
  [ONBOARDING.IMMERSVE]: { getComponent: () => ImmersveOnboarding },
});

/** The steps of an application, as a stack inside the card's main one, so that a finished step is replaced in here. */
export const CardOnboardingRoutes = Object.assign(
  () => (
    <ApplicantProvider>
      <Steps />
    </ApplicantProvider>
  ),
  { screens: Steps.screens },
);
