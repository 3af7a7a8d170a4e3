import type { CardEntryPoint } from '@nembra/card-controller';

/** Never add passwords, codes or personal details: they stay in the screens where the user types them. */
export type CardState = {
  onboardingId: string | null;
  contactVerificationId: string | null;
  onboardingCountry: string | null;
  pendingMoneyAccountCardLink: CardEntryPoint | null;
  isArrivalSeen: boolean;
};
