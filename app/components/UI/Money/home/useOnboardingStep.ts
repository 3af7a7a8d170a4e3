/*
 * Keeps a stepper's progress in the Redux store under its ID, so components that use the same ID
 * share one count. A missing entry counts as step 0.
 */
import { useCallback } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setOnboardingStepperStep } from '~/actions/user';
import { selectOnboardingStepperProgress } from '~/selectors/user';

export const STEPPER_IDS = { MONEY: 'money-home-onboarding-stepper' } as const;

/** The user's progress through the steps of a card. The card disappears once all are done. */
export function useOnboardingStep({ stepperId, totalSteps }: { stepperId: string; totalSteps?: number }) {
  const dispatch = useDispatch();
  const currentStep = useSelector(selectOnboardingStepperProgress)[stepperId] ?? 0;
  const incrementStep = useCallback(
    () => void dispatch(setOnboardingStepperStep(stepperId, currentStep + 1)),
    [dispatch, stepperId, currentStep],
  );
  // With 3 steps, 0 to 2 are visible and 3 is not. Without `totalSteps` the answer is undefined,
  // not false.
  return { currentStep, incrementStep, isVisible: totalSteps === undefined ? undefined : currentStep < totalSteps };
}
