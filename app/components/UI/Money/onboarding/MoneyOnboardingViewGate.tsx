/*
 * Renders the real introduction, or in automated tests a component without output that calls
 * `finish` from an effect, so the introduction still gets marked as seen and navigation continues.
 */
import { useEffect } from 'react';
import { isE2EOrPerformanceTest } from '~/util/environment';
import { MoneyOnboardingView } from './MoneyOnboardingView';
import { useFinishOnboarding } from './useFinishOnboarding';

/** The introduction to the money account. Automated tests skip it. */
export function MoneyOnboardingViewGate() {
  return isE2EOrPerformanceTest ? <MoneyOnboardingViewE2E /> : <MoneyOnboardingView />;
}

export function MoneyOnboardingViewE2E() {
  const { finish } = useFinishOnboarding();
  useEffect(() => void finish(), [finish]);
  return null;
}
