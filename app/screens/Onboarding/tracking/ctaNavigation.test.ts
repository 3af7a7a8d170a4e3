/*
 * Checks with one run of starts and ends that the navigation measurement allows a single pending
 * press and ignores an end that comes when none is pending.
 */
import { expect, it, vi } from 'vitest';
import { endTrace } from '~/util/trace';
import {
  cancelPendingOnboardingCtaNavigation,
  completeOnboardingCtaNavigation,
  startOnboardingCtaNavigation,
} from './ctaNavigation';

// Keeps the real functions and records their calls, so `endTrace` can be inspected.
vi.mock('~/util/trace', { spy: true });

it('ends each measurement once, and a replaced one as failed', () => {
  startOnboardingCtaNavigation('create_wallet');
  startOnboardingCtaNavigation('import_wallet');
  completeOnboardingCtaNavigation('import_srp');
  completeOnboardingCtaNavigation('choose_pw');
  cancelPendingOnboardingCtaNavigation('unmounted');
  expect(vi.mocked(endTrace).mock.calls.map(([{ data }]) => data)).toEqual([
    { success: false, reason: 'superseded', cta_id: 'create_wallet' },
    { success: true, destination_screen_id: 'import_srp', cta_id: 'import_wallet' },
  ]);
});
