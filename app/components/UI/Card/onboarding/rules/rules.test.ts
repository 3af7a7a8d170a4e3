/*
 * Checks the applicant rules and the choice of the step to continue at, using a fixed clock for
 * ages.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { RouteNames } from '~/navigation/routes';
import { findOnboardingStep } from './phases';
import { formatDateOfBirth, validateDateOfBirth, validatePassword } from './validateApplicant';

const { ONBOARDING } = RouteNames.CARD;

afterEach(() => void vi.useRealTimers());

// The first two lie on either side of the limit, with 14 and 15 characters. The other two are long
// enough and fail only for the tab and the double space.
it.each([
  ['fourteen signs', false],
  ['fifteen signs..', true],
  ['a tab\tis no sign here', false],
  ['two  blanks in a row', false],
])('accepts the password "%s": %s', (password, isTaken) => expect(validatePassword(password)).toBe(isTaken));

it('accepts people from their eighteenth birthday on', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 27, 9) });
  const born = (year: number, month: number, day: number) =>
    validateDateOfBirth(new Date(year, month - 1, day, 12).getTime());
  // On 27 December 2026 the first is exactly 18, the second is still 17, the third is not yet born
  // and the last has no date.
  expect([born(2008, 12, 27), born(2008, 12, 28), born(2027, 1, 1), validateDateOfBirth(undefined)]).toEqual([
    true,
    false,
    false,
    false,
  ]);
  expect(formatDateOfBirth(String(new Date(1990, 4, 3).getTime()))).toBe('1990-05-03');
  // Number('   ') would be 0, which is a valid time, so blank text has to be caught before the
  // conversion.
  expect(formatDateOfBirth('   ')).toBe('');
});

it.each([
  [{ phase: 'PHONE_NUMBER', contactVerificationId: 'c' }, ONBOARDING.SET_PHONE_NUMBER],
  [{ phase: 'PHONE_NUMBER' }, ONBOARDING.SIGN_UP],
  [{ phase: 'VERIFICATION', verificationState: 'UNVERIFIED' }, ONBOARDING.VERIFY_IDENTITY],
  [{ phase: 'VERIFICATION', verificationState: 'PENDING' }, ONBOARDING.VERIFYING_VERIFF_KYC],
  [{ phase: 'VERIFICATION', verificationState: 'REJECTED' }, ONBOARDING.KYC_FAILED],
  [{ phase: 'CONSENT' }, ONBOARDING.CONSENT],
  [{ phase: 'something new' }, ONBOARDING.SIGN_UP],
])('continues from %j at %s', (standing, step) => expect(findOnboardingStep(standing)).toBe(step));
