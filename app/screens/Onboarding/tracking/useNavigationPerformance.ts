/*
 * Turns a destination screen's readiness into the end of the pending press measurement, with one
 * effect to complete it and one to cancel it on unmount.
 */
import { useEffect, useRef } from 'react';
import type { OnboardingScreenId } from '~/constants/onboarding';
import {
  cancelPendingOnboardingCtaNavigation,
  completeOnboardingCtaNavigation,
  getPendingOnboardingCtaNavigation,
} from './ctaNavigation';

type Destination = { destinationScreenId: OnboardingScreenId; destinationReady: boolean; enabled?: boolean };

/** Ends the measurement started on the landing screen, when this screen is ready or closes before that. */
export function useNavigationPerformance({ destinationScreenId, destinationReady, enabled = true }: Destination): void {
  const isCompleted = useRef(false);

  useEffect(() => {
    // Completes at most once per mounted screen, so readiness that flips back and forth cannot end
    // a later measurement.
    if (!enabled || !destinationReady || isCompleted.current || !getPendingOnboardingCtaNavigation()) return;
    completeOnboardingCtaNavigation(destinationScreenId);
    isCompleted.current = true;
  }, [destinationReady, destinationScreenId, enabled]);

  useEffect(
    () => () => {
      // After completion, a pending measurement belongs to a newer press and must survive this
      // unmount.
      if (!isCompleted.current) cancelPendingOnboardingCtaNavigation('unmounted');
    },
    [],
  );
}
