import type { CardEntryPoint } from '@nembra/card-controller';

/** Passwords, codes and personal details never enter it: they live in the screens where they are typed. */
export type CardState = {
  onboardingId: string | null;
  contactVerificationId: string | null;
  onboardingCountry: string | null;
  pendingMoneyAccountCardLink: CardEntryPoint | null;
  isArrivalSeen: boolean;
};
