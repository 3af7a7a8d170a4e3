/*
 * Times the way from a pressed button to the next screen as one trace, held in a module variable
 * so that the two screens need not know each other. Completing and cancelling both go through
 * `end`, which clears that variable.
 */
import type { TraceAttributes } from '@nembra/controller-host';
import type { OnboardingCtaId, OnboardingScreenId } from '~/constants/onboarding';
import { crypto } from '~/platform/crypto';
import { endTrace, TraceName, TraceOperation, trace } from '~/util/trace';

let pending: { ctaId: OnboardingCtaId; traceId: string } | null = null;

export const getOnboardingPerformanceTags = (tags: TraceAttributes): TraceAttributes => ({
  platform: 'android',
  ...tags,
});

export const getPendingOnboardingCtaNavigation = () => pending;

/**
 * Measures the time from a press on the landing screen until the next screen is ready. A new measurement cancels the
 * previous one.
 */
export function startOnboardingCtaNavigation(ctaId: OnboardingCtaId): void {
  // Must come before `pending` is overwritten, because ending the old trace needs its id.
  cancelPendingOnboardingCtaNavigation('superseded');
  pending = { ctaId, traceId: crypto.randomUuid() };
  trace({
    name: TraceName.OnboardingCtaNavigation,
    id: pending.traceId,
    op: TraceOperation.OnboardingNavigationPerformance,
    tags: getOnboardingPerformanceTags({ cta_id: ctaId }),
  });
}

export function completeOnboardingCtaNavigation(destinationScreenId: OnboardingScreenId): void {
  end({ success: true, destination_screen_id: destinationScreenId });
}

export function cancelPendingOnboardingCtaNavigation(reason: string): void {
  end({ success: false, reason });
}

function end(data: TraceAttributes): void {
  // With nothing pending there is no trace to end, so a second or late call sends nothing.
  if (!pending) return;
  endTrace({ name: TraceName.OnboardingCtaNavigation, id: pending.traceId, data: { ...data, cta_id: pending.ctaId } });
  pending = null;
}
