import { MIN_PASSWORD_LENGTH } from '~/constants/authentication';
import { UNRECOGNIZED_PASSWORD_STRENGTH } from '~/constants/error';

export { getPasswordStrength, MAX_PASSWORD_STRENGTH } from './getPasswordStrength';
export { MIN_PASSWORD_LENGTH };

export function passwordRequirementsMet(password: string): boolean {
  return password.length >= MIN_PASSWORD_LENGTH;
}

export function getPasswordStrengthWord(score: number): 'weak' | 'good' | 'strong' {
  if (score < 0) throw new Error(UNRECOGNIZED_PASSWORD_STRENGTH);
  if (score < 3) return 'weak';
  return score === 3 ? 'good' : 'strong';
}
