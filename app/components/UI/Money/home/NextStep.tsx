/*
 * Settles on one of three outcomes in a fixed order. While `isKnown` is false nothing is rendered,
 * whatever the stepper says; after that, unfinished steps win over the deposit reminder, and a
 * funded account past its steps gets an empty View.
 */
import { View } from 'react-native';
import type { MoneyNembraCardMode } from '../card/deriveMoneyNembraCardMode';
import { MoneyNextBestAction } from './MoneyNextBestAction';
import { MONEY_ONBOARDING_STEPS, MoneyOnboardingCard } from './MoneyOnboardingCard';
import { STEPPER_IDS, useOnboardingStep } from './useOnboardingStep';

type NextStepProps = { isFunded: boolean; isKnown: boolean; cardMode: MoneyNembraCardMode | undefined };

/** The onboarding steps. Once they are done or skipped, a reminder while the account is empty. */
export function NextStep({ isFunded, isKnown, cardMode }: NextStepProps) {
  // Called above the early return because React needs the same hooks in the same order on every
  // render.
  const { isVisible } = useOnboardingStep({ stepperId: STEPPER_IDS.MONEY, totalSteps: MONEY_ONBOARDING_STEPS });
  if (!isKnown) return null;
  if (isVisible) return <MoneyOnboardingCard isFunded={isFunded} cardMode={cardMode} />;
  return <View>{isFunded ? null : <MoneyNextBestAction />}</View>;
}
